using Nexo;

namespace Outside.Identifiers;

/// <summary>
/// The device's advertising ID, which is the same for all programs. The owner of the device can reset it and restrict its use.
/// </summary>
public sealed class AdvertisingId
{
    private const string Key = "advertising_id";
    private const string LimitKey = "advertising_id_is_limited";
    private const string NoResponseKey = "advertising_id_never_comes";

    public string Value
    {
        get
        {
            // Like a reset, the first access creates a new ID.
            if (!Preferences.Has(Key))
            {
                Reset();
            }

            return Preferences.GetText(Key);
        }
    }

    /// <summary>Whether the owner of the device has opted out of personalised advertising.</summary>
    public bool IsTrackingLimited
    {
        get => Preferences.GetInt(LimitKey) != 0;
        set => SaveFlag(LimitKey, value);
    }

    /// <summary>
    /// Whether the phone responds to requests for the advertising ID. Some phones never do. Takes effect after a restart, because programs
    /// request the ID only at startup.
    /// </summary>
    public bool IsResponding
    {
        get => Preferences.GetInt(NoResponseKey) == 0;
        set => SaveFlag(NoResponseKey, !value);
    }

    /// <summary>
    /// Requests the advertising ID. The callback receives the ID and whether tracking is limited, on the main thread in a later frame.
    /// </summary>
    public void Request(Action<string, bool> onResponse)
    {
        if (IsResponding)
        {
            MainThread.Post(() => onResponse(Value, IsTrackingLimited));
        }
    }

    public void Reset()
    {
        Preferences.SetText(Key, Guid.NewGuid().ToString("D"));
        Preferences.SaveSoon();
    }

    private static void SaveFlag(string key, bool value)
    {
        Preferences.SetInt(key, value ? 1 : 0);
        Preferences.SaveSoon();
    }
}
