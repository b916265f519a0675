#pragma once
// The server tells some things only once: a bonus, a popup of its own, a friend who has come by a code. When an answer
// is too old to be used, the next one takes them over.

struct ReceiptGetResponse;
struct UserGetResponse;

void TakeOver(ReceiptGetResponse& to, const ReceiptGetResponse& old);
void TakeOver(UserGetResponse& to, const UserGetResponse& old);
