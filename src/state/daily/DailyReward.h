#pragma once

#include "engine/Engine.h"

/// The main menu's button for the daily throw of the dice, with the rule for when the next throw is due. The prize
/// waits in the preferences until the next sea scene pays it out.
class DailyReward : public Component {
public:
  Ref<Text> rewardInfoText;

  static inline bool dailyRewardInitialized = false;
  static inline bool haveDailyReward = false;
  static inline bool firstCheckDateNotShow = false;  ///< On the device's first day there is not even a countdown.
  static inline DateTime minAllowedDate;

  /// The prize that is waiting. To add to it: Load, add, Save.
  static inline int rewardGold = 0;
  static inline int rewardSkillPoint = 0;
  static inline int rewardRepairKit = 0;
  static void Save();
  static void Load();
  /// Takes effect with the next write of the preferences, which is that of the career that has the prizes.
  static void Clear();
  /// Adds a throw's winnings to whatever is still unpaid, and stores the sum.
  static void AddPrize(int gold, int skillPoints, int repairKits);

  static void InitializeDailyReward();
  static bool HaveDailyReward();
  /// Marks the reward that is due as taken.
  static void SetDailyRewardCurrent();
  /// Takes the reward that is due, if any, and goes to the dice.
  static void TakeDailyReward();

  void OnClickDailyReward() { TakeDailyReward(); }

protected:
  void OnCreated() override { haveDailyReward = false; }
  /// A menu may stay open until the next reward is due.
  void Update() override;

private:
  static inline std::string dailyRewardPrev;
};
