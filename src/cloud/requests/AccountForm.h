#pragma once

#include "engine/services/HttpRequest.h"

class AccountReply;

/// The head of every form that goes to the account server.
namespace AccountForm {

/// Action, Hash, GameName, GameVersion, SID and Mail. Needs the game adapter.
HttpFields Anonymous(const std::string& action, const std::string& email);
/// The same, and the password's digest.
HttpFields Signed(const std::string& action, const std::string& email, const std::string& password);
/// The same, for the account that is logged in.
HttpFields OfSession(const std::string& action);

HttpRequest Post(const HttpFields& form);
/// That no answer came, and which of the player's settings to look at.
std::string ExplainSilence(const HttpRequest& failed);

/// Names the account that the local save belongs to, if there is one.
void AddCareer(HttpFields& form);
/// Takes the save from that account, if the server says that it has no claim here.
void FreeCareer(const AccountReply& reply);

/// For a form that changes something: the number by which the server knows a repeat. Whoever asks the same again, as he
/// had no answer, sends the same number and gets that answer.
void AddNumber(HttpFields& form);
/// Unless the server has refused this one, the answers to earlier ones may no longer hold.
void SetAnswered(const HttpFields& form, const HttpRequest& request);
void ForgetNumbers();
std::string NewNumber();

}  // namespace AccountForm
