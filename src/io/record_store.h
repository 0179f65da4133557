#pragma once

#include <filesystem>
#include <functional>
#include <string>
#include <vector>

#include "base/job.h"
#include "io/stream.h"

namespace morvo {

// Numbered records that survive whatever happens while they are written: a record is written beside
// the old one, flushed to the disk and then put in its place, and the old one is kept as well.
// Records that wait to be written are read as if they were.
//
// On disk: the checksum of the data in 8 bytes, then the data, all of it scrambled. Store 0, record
// 1 is the file "0001", its previous version "previous.0001"; other files are left alone.
class RecordStore {
  public:
    // Where all records lie. Once, before any is touched.
    static void Setup(std::filesystem::path folder);
    // Makes store 1 a view of the archives of these names, to be read only.
    static void SetResourceFiles(std::vector<std::string> files);

    // An IllegalFileException if the record is damaged, an empty array if there is none.
    static Bytes ReadRecord(int rsId, int rcId);
    // What the record was before it was last written.
    static Bytes ReadPreviousRecord(int rsId, int rcId);
    // On the disk when it returns; throws if it cannot be written, and the old one stays.
    static void WriteRecord(int rsId, int rcId, Bytes data);
    // Returns at once. `fail` is called on the UI thread; without it the error is logged.
    static JobHandle WriteRecordLater(int rsId, int rcId, Bytes data,
                                      std::function<void(const std::exception&)> fail = {});

    // Gives a file beside the records another name, after all that was to be written before.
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
    // The bytes of a record's file and back.
    static Bytes Pack(std::span<const uint8_t> data);
    static Bytes Unpack(Bytes file);

  private:
    int rsId_;
};

}  // namespace morvo
