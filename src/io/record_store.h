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

// Can free resources, for instance memory, if a record could not be written.
class RecordStoreListener {
  public:
    virtual ~RecordStoreListener() = default;
    // `retry` writes the record again and throws if that fails, too. Returns whether it was
    // written. Called on the UI thread.
    virtual bool OnWriteRecordError(const std::function<void()>& retry,
                                    const std::exception& error) = 0;
};

// Numbered records that survive a crash or a power failure. A new version is written beside the old
// one, flushed to the disk and then renamed. The old one is kept under another name. A record can
// be read immediately after it was passed to a write function, even if it is not on the disk yet.
//
// A file contains the checksum of the data in 8 bytes and then the data; all of it is scrambled.
// Record 1 of store 0 is the file "0001", and its previous version is "previous.0001". Other files
// are not touched.
class RecordStore {
  public:
    // Sets the folder of all records. Call it once, before everything else. Another application in
    // this program has its own folder inside it, with the name in Config::ROOT_FOLDER.
    static void Setup(std::filesystem::path folder);
    // Makes these archives of the content available as records of store 1, which cannot be written
    // then. Without archives it is a normal store.
    static void SetResourceFiles(std::vector<std::string> files);
    static int CreateResource(std::string file);           // adds one; returns its number
    static void RegistResource(int id, std::string file);  // sets one; empty ones before it
    static std::optional<std::string> GetResourceFile(int id);
    // The listener is called before a write error is reported. Null removes it.
    static void SetListener(std::shared_ptr<RecordStoreListener> listener);

    // Throws an IllegalFileException if the record is damaged. Returns no bytes if there is none.
    static Bytes ReadRecord(int rsId, int rcId);
    // The version before the current one.
    static Bytes ReadPreviousRecord(int rsId, int rcId);
    // Returns after the record was written to the disk. If that fails, it throws, and the old
    // version stays.
    static void WriteRecord(int rsId, int rcId, Bytes data);
    // Returns immediately. An error is passed to `fail` on the UI thread, or else logged.
    static JobHandle WriteRecordLater(int rsId, int rcId, Bytes data,
                                      std::function<void(const std::exception&)> fail = {});

    // Renames a file in the folder of the records, after all waiting records were written.
    static void Rename(const std::string& from, const std::string& to);

    // ---- A single store. These objects are cheap to create.
    static RecordStore OpenRecordStore(int rsId) { return RecordStore(rsId); }
    // A store with its own folder and key. An empty name means the normal folder. Without a key,
    // the key of Encrypter is used.
    static RecordStore OpenRecordStore(int rsId, std::string assemblyName,
                                       std::optional<Bytes> encryptionKey);
    explicit RecordStore(int rsId) : rsId_(rsId) {}

    Bytes ReadRecord(int rcId) const;
    void WriteRecord(int rcId, Bytes data) const;
    int AddRecord() const;  // an empty file; returns its number
    int AddRecord(Bytes data) const;
    bool ExistRecord(int rcId) const { return GetRecordSize(rcId) >= 0; }
    int GetRecordSize(int rcId) const;  // of the file; −1: there is none
    int GetNumRecords() const;          // one more than the highest number
    void RemoveLastRecord() const;
    void RemoveAllRecord() const;

    static std::string GetFileName(int rsId, int rcId);
    static int GetRecordInfoSize() { return 33; }
    static int GetDataWriteSize(int size) { return size + 9; }
    // There is always enough space for a normal record.
    static int GetSizeAvailable() { return 1 << 20; }
    static int GetCapacity() { return 1 << 20; }

    // Converts data to the bytes of a record's file, and back.
    static Bytes Pack(std::span<const uint8_t> data);
    static Bytes Pack(std::span<const uint8_t> data, std::span<const uint8_t> key);
    static Bytes Unpack(Bytes file);
    static Bytes Unpack(Bytes file, std::span<const uint8_t> key);

  private:
    std::string NameOf(int rcId) const;  // includes the folder
    std::vector<int> Numbers() const;    // of all existing records
    Bytes Key() const;

    int rsId_;
    std::string assemblyName_;
    std::optional<Bytes> encryptionKey_;
};

}  // namespace morvo
