#pragma once

#include <filesystem>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "base/job.h"
#include "io/stream.h"

namespace morvo {

// May free what it can when a record could not be written, for lack of memory for instance.
class RecordStoreListener {
  public:
    virtual ~RecordStoreListener() = default;
    // `retry` writes the record once more and throws if that fails, too. Answers whether it has
    // been written. On the UI thread.
    virtual bool OnWriteRecordError(const std::function<void()>& retry,
                                    const std::exception& error) = 0;
};

// Numbered records that survive a crash or power cut: a new version is written beside the old one,
// flushed to the disk and then renamed, and the old one is kept under another name. Reading finds a
// record as soon as it was handed over, even if it is not on the disk yet.
//
// On disk: the checksum of the data in 8 bytes, then the data, all of it scrambled. Store 0, record
// 1 is the file "0001", its previous version "previous.0001"; other files are left alone.
class RecordStore {
  public:
    // Sets the folder of all records. To be called once, before all else.
    static void Setup(std::filesystem::path folder);
    // Makes store 1 show these archives of the content. It cannot be written then.
    static void SetResourceFiles(std::vector<std::string> files);
    // Is asked before a failure to write is reported. Null removes it.
    static void SetListener(std::shared_ptr<RecordStoreListener> listener);

    // Throws an IllegalFileException if the record is damaged; returns no bytes if there is none.
    static Bytes ReadRecord(int rsId, int rcId);
    // The version before the last one written.
    static Bytes ReadPreviousRecord(int rsId, int rcId);
    // Returns when the record is on the disk. If it cannot be written, it throws and the old one
    // stays.
    static void WriteRecord(int rsId, int rcId, Bytes data);
    // Returns at once. An error goes to `fail` on the UI thread; without it, to the log.
    static JobHandle WriteRecordLater(int rsId, int rcId, Bytes data,
                                      std::function<void(const std::exception&)> fail = {});

    // Renames a file in the folder of the records, after everything that waits has been written.
    static void Rename(const std::string& from, const std::string& to);

    // ---- One store. Making one costs nothing.
    static RecordStore OpenRecordStore(int rsId) { return RecordStore(rsId); }
    explicit RecordStore(int rsId) : rsId_(rsId) {}

    Bytes ReadRecord(int rcId) const { return ReadRecord(rsId_, rcId); }
    void WriteRecord(int rcId, Bytes data) const { WriteRecord(rsId_, rcId, std::move(data)); }
    int AddRecord() const;  // an empty file; returns its number
    int AddRecord(Bytes data) const;
    bool ExistRecord(int rcId) const { return GetRecordSize(rcId) >= 0; }
    int GetRecordSize(int rcId) const;  // of the file, −1 if there is none
    int GetNumRecords() const;          // one more than the highest number
    void RemoveLastRecord() const;
    void RemoveAllRecord() const;

    static std::string GetFileName(int rsId, int rcId);
    // Makes the bytes of a record's file, and reads them.
    static Bytes Pack(std::span<const uint8_t> data);
    static Bytes Unpack(Bytes file);

  private:
    int rsId_;
};

}  // namespace morvo
