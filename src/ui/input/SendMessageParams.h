#pragma once

/// The argument of a message that needs an answer: the sender fills the parameters, the receiver the results.
struct SendMessageParams {
  bool bpar1 = false, bpar2 = false, bpar3 = false;
  int ipar1 = 0, ipar2 = 0, ipar3 = 0;
  float fpar1 = 0, fpar2 = 0, fpar3 = 0;

  bool bret1 = false, bret2 = false, bret3 = false;
  int iret1 = 0, iret2 = 0, iret3 = 0;
  float fret1 = 0, fret2 = 0, fret3 = 0;
};
