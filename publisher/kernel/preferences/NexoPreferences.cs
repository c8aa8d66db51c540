using System.Globalization;
using Nexo;
using Quenza.Core.ErrorHandling;
using Quenza.Core.QLogger;
using Quenza.Core.Util;

namespace Quenza.Core.NexoUtil;

/// <summary>Preferences in the engine's store, which all parts of the application share. Can be used from any thread.</summary>
/// <remarks>
/// The store supports only integers, floats and strings, so all other types are converted to one of them. Strings may contain accounts,
/// tokens and PINs and are therefore encrypted on disk.
/// </remarks>
public class NexoPreferences : PreferencesBase
{
    private volatile bool _isChanged;

    public override bool IsChanged => _isChanged;

    public override int GetInt(string key, int defaultVal) => IsValidKey(key) ? Preferences.GetInt(key, defaultVal) : defaultVal;

    public override float GetFloat(string key, float defaultVal) => IsValidKey(key) ? Preferences.GetFloat(key, defaultVal) : defaultVal;

    public override string GetString(string key, string defaultVal) => IsValidKey(key) ? Preferences.GetText(key, defaultVal) : defaultVal;

    public override long GetLong(string key, long defaultVal)
    {
        var text = GetString(key, defaultVal.ToString(CultureInfo.InvariantCulture));
        try
        {
            return long.Parse(text, NumberStyles.Integer, CultureInfo.InvariantCulture);
        }
        catch (Exception e) when (e is FormatException or OverflowException)
        {
            Log<NexoPreferences>.Error("FormatException: " + e.Message + ". Stack trace: " + e.StackTrace);
            return defaultVal;
        }
    }

    public override double GetDouble(string key, double defaultVal) =>
        StringUtil.TryParseInvariant(GetString(key, ConvertToText(defaultVal)), out double value) ? value : defaultVal;

    public override bool GetBool(string key, bool defaultVal = false) => GetInt(key, defaultVal ? 1 : 0) != 0;

    public override void SetInt(string key, int val) => ChangeValue(key, () => Preferences.SetInt(key, val));

    public override void SetFloat(string key, float val) => ChangeValue(key, () => Preferences.SetFloat(key, val));

    public override void SetString(string key, string val) => ChangeValue(key, () => Preferences.SetSecret(key, val));

    public override void SetLong(string key, long val) =>
        ChangeValue(key, () => Preferences.SetText(key, val.ToString(CultureInfo.InvariantCulture)));

    public override void SetDouble(string key, double val) => ChangeValue(key, () => Preferences.SetText(key, ConvertToText(val)));

    public override void SetBool(string key, bool val) => SetInt(key, val ? 1 : 0);

    public override bool HasKey(string key) => IsValidKey(key) && Preferences.Has(key);

    public override void DeleteKey(string key) => ChangeValue(key, () => Preferences.Delete(key));

    /// <summary>Deletes all values in the engine's store, including those of other parts of the application.</summary>
    public override void DeleteAll()
    {
        Preferences.DeleteAll();
        _isChanged = true;
    }

    public override void Save()
    {
        // Reset the flag first, so that values set by other threads during saving count as new changes.
        _isChanged = false;
        var isSaving = Preferences.SaveSoon();
        if (!isSaving)
        {
            _isChanged = true;
        }
    }

    private static bool IsValidKey(string key) => Preconditions.NotNullOrEmpty(key);

    private static string ConvertToText(double value) => value.ToString("R", CultureInfo.InvariantCulture);

    private void ChangeValue(string key, Action change)
    {
        if (IsValidKey(key))
        {
            change();
            _isChanged = true;
        }
    }
}
