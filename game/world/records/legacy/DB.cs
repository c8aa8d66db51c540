using Vrelworks.Framework.Core.Services.Base;

namespace Vrelworks.Prototype.Util;

/// <summary>A key-value store with listeners for individual keys.</summary>
public interface DB : IService
{
    bool HasKey(string key);

    void SetFloat(string key, float value, bool flush);

    float GetFloat(string key, float def);

    void SetLong(string key, long value, bool flush);

    long GetLong(string key, long def);

    void SetInt(string key, int value, bool flush);

    int GetInt(string key, int def);

    void SetString(string key, string value, bool flush);

    string GetString(string key, string def);

    void SetBool(string key, bool value, bool flush);

    bool GetBool(string key, bool def);

    void Remove(string key);

    void Flush();

    /// <summary>Calls the listener immediately, and again each time the value of the key changes.</summary>
    void AddKeyListener(string key, Action onChange);

    void RemoveKeyListener(string key, Action onChange);
}
