using Quenza.Core.QLogger;

namespace Quenza.Core.Util;

/// <summary>Base class of the publisher's preferences. By default, double values are stored as floats, and bool values as ints.</summary>
public abstract class PreferencesBase : IPreferences
{
    /// <summary>Whether a value has been set or deleted since the last call to <see cref="Save"/>.</summary>
    public abstract bool IsChanged { get; }

    public int GetInt(string key) => GetInt(key, 0);

    public abstract int GetInt(string key, int defaultVal);

    public long GetLong(string key) => GetLong(key, 0);

    public abstract long GetLong(string key, long defaultVal);

    public float GetFloat(string key) => GetFloat(key, 0);

    public abstract float GetFloat(string key, float defaultVal);

    public virtual double GetDouble(string key) => GetDouble(key, 0);

    public virtual double GetDouble(string key, double defaultVal)
    {
        WarnNotImplemented("GetDouble(string key, double defaultVal)");
        return GetFloat(key, (float)defaultVal);
    }

    public string GetString(string key) => GetString(key, "");

    public abstract string GetString(string key, string defaultVal);

    public virtual bool GetBool(string key, bool defaultVal = false)
    {
        WarnNotImplemented("GetBool(string key, bool defaultVal = false)");
        return GetInt(key, defaultVal ? 1 : 0) != 0;
    }

    public abstract void SetInt(string key, int val);

    public abstract void SetLong(string key, long val);

    public abstract void SetFloat(string key, float val);

    public virtual void SetDouble(string key, double val)
    {
        WarnNotImplemented("SetDouble(string key, double val)");
        SetFloat(key, (float)val);
    }

    public abstract void SetString(string key, string val);

    public virtual void SetBool(string key, bool val)
    {
        WarnNotImplemented("SetBool(string key, bool val)");
        SetInt(key, val ? 1 : 0);
    }

    public abstract bool HasKey(string key);

    public abstract void DeleteKey(string key);

    public abstract void DeleteAll();

    public abstract void Save();

    private void WarnNotImplemented(string methodSignature) =>
        Log<PreferencesBase>.Warn("{0}: please implement " + methodSignature + " method.", GetType().FullName);
}
