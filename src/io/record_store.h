#pragma once

#include <filesystem>
#include <functional>
#include <memory>
#include <optional>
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
    // Sets the folder of all records. To be called once, before all else. Another application in
    // this program has a folder within it, named by Config::ROOT_FOLDER.
    static void Setup(std::filesystem::path folder);
    // Makes store 1 show these archives of the content. It cannot be written then. Without any it
    // is a store like the others.
    static void SetResourceFiles(std::vector<std::string> files);
    static int CreateResource(std::string file);           // adds one; returns its number
    static void RegistResource(int id, std::string file);  // sets one, with empty ones before it
    static std::optional<std::string> GetResourceFile(int id);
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
    // One in a folder and with a key of its own. No name stands for the usual folder, no key for
    // that of Encrypter.
    static RecordStore OpenRecordStore(int rsId, std::string assemblyName,
                                       std::optional<Bytes> encryptionKey);
    explicit RecordStore(int rsId) : rsId_(rsId) {}

    Bytes ReadRecord(int rcId) const;
    void WriteRecord(int rcId, Bytes data) const;
    int AddRecord() const;  // an empty file; returns its number
    int AddRecord(Bytes data) const;
    bool ExistRecord(int rcId) const { return GetRecordSize(rcId) >= 0; }
    int GetRecordSize(int rcId) const;  // of the file, −1 if there is none
    int GetNumRecords() const;          // one more than the highest number
    void RemoveLastRecord() const;
    void RemoveAllRecord() const;

    static std::string GetFileName(int rsId, int rcId);
    static int GetRecordInfoSize() { return 33; }
    static int GetDataWriteSize(int size) { return size + 9; }
    // There is always room for a usual record.
    static int GetSizeAvailable() { return 1 << 20; }
    static int GetCapacity() { return 1 << 20; }

    // Makes the bytes of a record's file, and reads them.
    static Bytes Pack(std::span<const uint8_t> data);
    static Bytes Pack(std::span<const uint8_t> data, std::span<const uint8_t> key);
    static Bytes Unpack(Bytes file);
    static Bytes Unpack(Bytes file, std::span<const uint8_t> key);

  private:
    std::string NameOf(int rcId) const;  // with the folder before it
    std::vector<int> Numbers() const;    // of all records that there are
    Bytes Key() const;

    int rsId_;
    std::string assemblyName_;
    std::optional<Bytes> encryptionKey_;
};

}  // namespace morvo
