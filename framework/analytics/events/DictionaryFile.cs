using System.Globalization;
using Newtonsoft.Json;
using Vrelworks.Framework.Core.File;
using Vrelworks.Framework.Core.Providers;
using Vrelworks.Framework.Logging;

namespace Vrelworks.Framework.Services.Analytics.Events;

/// <summary>Stores named values in an encrypted and signed file. A damaged or modified file counts as empty.</summary>
public class DictionaryFile
{
    /// <summary>
    /// Ensures that only one thread at a time loads, changes or writes the values. Despite its name, it is not a thread pool.
    /// </summary>
    private readonly Lock _threadPool = new();
    private readonly Logger _logger = Logger.Factory.Create<DictionaryFile>();
    private readonly string _filePath;
    private readonly EncryptedFile _encryptedFile;
    private OrderedDictionary<string, string> _dataDict = [];

    public DictionaryFile(string fileName, string signatureFileName = "", string salt = "")
    {
        _filePath = $"{PathProvider.persistentDataPath}/{fileName}";
        _encryptedFile = new EncryptedFile(fileName, signatureFileName, salt, EventEncryption.Key, EventEncryption.IV);
        Load();
    }

    public bool HasKey(string key) => _dataDict.ContainsKey(key);

    public long GetLong(string key, long defaultValue) =>
        long.TryParse(FindValue(key), NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out var value) ? value : defaultValue;

    public int GetInt(string key, int defaultValue) =>
        int.TryParse(FindValue(key), NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out var value) ? value : defaultValue;

    public float GetFloat(string key, float defaultValue) =>
        float.TryParse(FindValue(key), NumberStyles.Float, CultureInfo.InvariantCulture, out var value) ? value : defaultValue;

    public bool GetBool(string key, bool defaultValue) => bool.TryParse(FindValue(key), out var value) ? value : defaultValue;

    public string GetString(string key, string defaultValue) => FindValue(key) ?? defaultValue;

    /// <summary>Sets a value, and writes the file if <paramref name="persist"/> is set.</summary>
    /// <param name="persist">Whether to write the file immediately.</param>
    public void PutData(string key, string text, bool persist)
    {
        lock (_threadPool)
        {
            _dataDict[key] = text;
        }

        if (persist)
        {
            Write();
        }
    }

    public void SetLong(string key, long value, bool persist) => PutData(key, value.ToString(CultureInfo.InvariantCulture), persist);

    public void SetInt(string key, int value, bool persist) => SetLong(key, value, persist);

    public void SetFloat(string key, float value, bool persist) => PutData(key, value.ToString(CultureInfo.InvariantCulture), persist);

    public void SetBool(string key, bool value, bool persist) => PutData(key, value ? "True" : "False", persist);

    public void SetString(string key, string value, bool persist) => PutData(key, value, persist);

    public void Remove(string key)
    {
        lock (_threadPool)
        {
            _dataDict.Remove(key);
        }

        Write();
    }

    /// <summary>Writes all values to the file, and to a copy from which they are never restored.</summary>
    public void Write()
    {
        lock (_threadPool)
        {
            if (_encryptedFile.WriteAllText(JsonConvert.SerializeObject(_dataDict)))
            {
                _encryptedFile.CopyToTemporaryFiles();
            }
            else
            {
                _logger.Fatal($"[Analytics] Error writing to file '{_filePath}'");
            }
        }
    }

    /// <summary>Replaces the values in memory with those in the file. If the file cannot be read, no values remain in memory.</summary>
    public void Load()
    {
        lock (_threadPool)
        {
            _dataDict = [];
            try
            {
                if (!_encryptedFile.IsExists())
                {
                    _logger.Warn("[Analytics] Dictionary file cannot be opened: " + _filePath);
                }
                else if (_encryptedFile.ReadAllText() is { } json)
                {
                    _dataDict = JsonConvert.DeserializeObject<OrderedDictionary<string, string>>(json) ?? [];
                    _logger.Info($"[Analytics] Successfully restored analytics file '{_filePath}'.");
                    return;
                }
            }
            catch (JsonException e)
            {
                _logger.ErrorExtended($"[Analytics] Error reading analytics '{_filePath}' file. First launch?", e);
            }

            _logger.Info($"[Analytics] Loading file {_filePath} failed.");
        }
    }

    private string? FindValue(string key) => _dataDict.GetValueOrDefault(key);
}
