// Between the engine's vectors and Bullet's. Only this folder's own files include it.
#pragma once

#include <BulletCollision/CollisionDispatch/btDefaultCollisionConfiguration.h>
#include <LinearMath/btTransform.h>

#include "engine/core/Math.h"

inline btVector3 ToBullet(Vec3 v) { return {v.x, v.y, v.z}; }
inline btTransform ToBullet(Vec3 position, Quat q) { return btTransform({q.x, q.y, q.z, q.w}, ToBullet(position)); }
inline Vec3 FromBullet(const btVector3& v) { return {v.x(), v.y(), v.z()}; }
inline Quat FromBullet(const btQuaternion& q) { return {q.w(), q.x(), q.y(), q.z()}; }

/// Bullet would clear room for 4,096 touching pairs in every world. Beyond its pools it allocates as it goes.
inline btDefaultCollisionConstructionInfo SmallPools() {
  btDefaultCollisionConstructionInfo pools;
  pools.m_defaultMaxPersistentManifoldPoolSize = pools.m_defaultMaxCollisionAlgorithmPoolSize = 256;
  return pools;
}
