namespace Quenza.Core.Util;

/// <summary>Preferences that are lost when the program ends. Can be used from any thread.</summary>
/// <remarks>Reading a value as a type other than the stored type returns the default value.</remarks>
public class InMemoryPreferences : PreferencesBase
{
    private readonly Lock _lock = new();
    private readonly Dictionary<string, object> _values = new(StringComparer.Ordinal);
    private bool _isChanged;

    public override bool IsChanged
    {
        get
        {
            lock (_lock)
            {
                return _isChanged;
            }
        }
    }

    public override int GetInt(string key, int defaultVal) => Get(key, defaultVal);

    public override long GetLong(string key, long defaultVal) => Get(key, defaultVal);

    public override float GetFloat(string key, float defaultVal) => Get(key, defaultVal);

    public override double GetDouble(string key, double defaultVal) => Get(key, defaultVal);

    public override string GetString(string key, string defaultVal) => Get(key, defaultVal);

    public override bool GetBool(string key, bool defaultVal = false) => Get(key, defaultVal);

    public override void SetInt(string key, int val) => Set(key, val);

    public override void SetLong(string key, long val) => Set(key, val);

    public override void SetFloat(string key, float val) => Set(key, val);

    public override void SetDouble(string key, double val) => Set(key, val);

    public override void SetString(string key, string val) => Set(key, val);

    public override void SetBool(string key, bool val) => Set(key, val);

    public override bool HasKey(string key)
    {
        lock (_lock)
        {
            return _values.ContainsKey(key);
        }
    }

    public override void DeleteKey(string key) => ChangeValues(values => values.Remove(key));

    public override void DeleteAll() => ChangeValues(static values => values.Clear());

    public override void Save()
    {
        lock (_lock)
        {
            _isChanged = false;
        }
    }

    private T Get<T>(string key, T defaultVal)
    {
        lock (_lock)
        {
            return _values.TryGetValue(key, out var value) && value is T typed ? typed : defaultVal;
        }
    }

    private void Set(string key, object? value) => ChangeValues(values => values[key] = value ?? "");

    private void ChangeValues(Action<Dictionary<string, object>> change)
    {
        lock (_lock)
        {
            change(_values);
            _isChanged = true;
        }
    }
}
