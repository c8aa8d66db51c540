using System.Globalization;
using Nexo;
using Vrelworks.Framework.Logging;

namespace Vrelworks.Framework.Services.Persistence.Adapters;

/// <summary>Stores values in the engine's preferences.</summary>
/// <remarks>
/// A boolean is stored as 1 or 0. A 64-bit integer is stored as text, followed by the name of its type, which is ignored when the value is
/// read.
/// </remarks>
public class PlayerPrefsAdapter : IDataStoreAdapter
{
    public const string TypeDelimeter = "#T#";
    private static readonly string LongTypeSuffix = TypeDelimeter + typeof(long).FullName + TypeDelimeter + "System.Private.CoreLib";
    private readonly Logger _logger = Logger.Factory.Create<PlayerPrefsAdapter>();

    public void SetFloat(string key, float valueToSet, bool flush)
    {
        Preferences.SetFloat(key, valueToSet);
        Flush(flush);
    }

    public void SetLong(string key, long valueToSet, bool flush) =>
        SetString(key, valueToSet.ToString(CultureInfo.InvariantCulture) + LongTypeSuffix, flush);

    public void SetInt(string key, int valueToSet, bool flush)
    {
        Preferences.SetInt(key, valueToSet);
        Flush(flush);
    }

    public void SetString(string key, string? valueToSet, bool flush)
    {
        Preferences.SetText(key, valueToSet);
        Flush(flush);
    }

    public void SetSecret(string key, string? valueToSet, bool flush)
    {
        Preferences.SetSecret(key, valueToSet);
        Flush(flush);
    }

    public void SetBool(string key, bool valueToSet, bool flush) => SetInt(key, valueToSet ? 1 : 0, flush);

    public void Remove(string key) => Preferences.Delete(key);

    public void DeleteAll() => Preferences.DeleteAll();

    public void PersistData() => Preferences.Save();

    public bool HasKey(string key) => Preferences.Has(key);

    public float GetFloat(string key, float def) => Preferences.GetFloat(key, def);

    public long GetLong(string key, long def)
    {
        // The stored text consists of the number, a delimiter and the name of its type.
        var text = Preferences.GetText(key, fallback: null);
        var delimiterIndex = text?.IndexOf(TypeDelimeter, StringComparison.Ordinal) ?? -1;
        if (delimiterIndex < 0)
        {
            return def;
        }

        if (long.TryParse(text.AsSpan(0, delimiterIndex), NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out var value))
        {
            return value;
        }

        _logger.Error("Something went wrong rebuilding our object!");
        return def;
    }

    public int GetInt(string key, int def) => Preferences.GetInt(key, def);

    public string? GetString(string key, string? def) => Preferences.GetText(key, def);

    public bool GetBool(string key, bool def) => Preferences.GetInt(key, def ? 1 : 0) == 1;

    public void Dump()
    {
    }

    /// <summary>Logs access to an entry, to find out which code reads or writes it.</summary>
    protected void LogTypeValue<T>(string purpose, string key, T value) =>
        _logger.Debug("Logging PlayerPrefs Value, purpose={0}, key={1}, value={2}", purpose, key, value);

    // Values survive the end of this process immediately, and a power failure shortly afterwards. Pausing, quitting and PersistData wait
    // for the disk.
    private static void Flush(bool flush)
    {
        if (flush)
        {
            Preferences.SaveSoon();
        }
    }
}
