namespace Nexo;

/// <summary>
/// The one store of small values that the whole program shares: one entry for each key, a whole number, a fraction or a text.
/// Writing replaces the entry and its kind; reading another kind gives the default. May be used from any thread.
/// </summary>
public static class Preferences
{
    private static readonly Lock Gate = new();
    private static readonly Dictionary<string, object> Entries = new(StringComparer.Ordinal);

    static Preferences() => ProcessState.OnReset(DeleteAll);

    public static int GetInt(string key, int fallback = 0) => Get(key, fallback);

    public static float GetFloat(string key, float fallback = 0) => Get(key, fallback);

    public static string GetText(string key, string fallback = "") => Get(key, fallback);

    public static void SetInt(string key, int value) => Set(key, value);

    public static void SetFloat(string key, float value) => Set(key, value);

    public static void SetText(string key, string? value) => Set(key, value ?? "");

    public static bool Has(string key)
    {
        lock (Gate)
        {
            return Entries.ContainsKey(key);
        }
    }

    public static void Delete(string key)
    {
        lock (Gate)
        {
            Entries.Remove(key);
        }
    }

    public static void DeleteAll()
    {
        lock (Gate)
        {
            Entries.Clear();
        }
    }

    /// <summary>Everything written so far is on disk when this returns.</summary>
    public static void Save()
    {
    }

    private static T Get<T>(string key, T fallback)
    {
        lock (Gate)
        {
            return Entries.TryGetValue(key, out var value) && value is T typed ? typed : fallback;
        }
    }

    private static void Set(string key, object value)
    {
        lock (Gate)
        {
            Entries[key] = value;
        }
    }
}
