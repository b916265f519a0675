#pragma once
// Rows on their way to a server, in numbered batches. At every save the current batch is closed and written to a file;
// at every upload the closed ones go out, five together, and their file goes. Files that a killed run has left go out
// with a later one.

#include <map>
#include <string>
#include <vector>

#include "engine/Component.h"
#include "sdk/HttpUtils.h"

class BatchQueue : public engine::Component {
 public:
  struct Plan {
    std::string folder;   // of the data folder
    std::string run;      // this run among others; begins with its time in seconds
    std::string mark;     // in the names of files, between the run and the number of the five
    std::string success;  // the member of a reply that says whether the server has taken the rows
    double secondsToDisk = 15, secondsToServer = 60;  // at least 3 and 30
  };
  // The files of earlier runs: those of the newest runs go out, all others are deleted.
  struct OldRuns {
    int most = 5;                   // besides the newest one
    std::int64_t maxAge = 864'000;  // seconds
    bool wait = false;              // leave those alone that are younger, in place of deleting those that are older
  };

  void Begin(Plan plan);
  void Append(std::string_view row);
  void SendOldRuns(const OldRuns& old);
  void Save();  // to the last row

 protected:
  // What may not go out yet is neither saved nor sent.
  virtual bool IsHeld() { return false; }
  virtual std::string Prefix() const { return ""; }  // begins every file and every post
  virtual HttpUtils::Reply Post(const std::string& text) = 0;
  virtual void OnSaveTick() {}
  virtual void OnLeave() { Save(); }  // the app may be killed while it is away

  void OnPause(bool isPaused) override;
  void OnQuit() override { OnPause(true); }

  // One at a time, whoever sends. The second function hears whether the server took it.
  bool CanSend() const;
  using Sending = std::function<HttpUtils::Reply()>;
  engine::Routine Send(Sending send, std::function<void(bool)> settle);
  // Posts what a file holds, by `send`, and deletes it once it is taken.
  engine::Routine SendFile(std::string path, std::function<HttpUtils::Reply(const std::string&)> send);

 private:
  struct Batch {
    std::string text;  // "|" before each row
    bool isSaved = false;
  };

  void CheckTaken(const std::string& reply);
  void Complain(const std::exception& error);
  void EnableTimers(bool areRunning);
  engine::Routine Repeat(double seconds, void (BatchQueue::*tick)());
  void SaveTick();
  void UploadTick();
  void Forget(int end);
  engine::Routine SendFiles(std::vector<std::string> paths);
  std::string FileOf(int key) const;

  Plan plan_;
  std::map<int, Batch> batches_{{0, {}}};  // the last one is the current one
  engine::RoutineHandle saving_, uploading_;
  bool isSending_ = false;
  bool hasFailed_ = false;  // the last time; only the first failure in a row is logged
};
