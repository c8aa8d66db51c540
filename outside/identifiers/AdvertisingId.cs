using Nexo;

namespace Outside.Identifiers;

/// <summary>
/// The id by which advertisers know a device: one for the whole device, whoever asks. Its owner can renew it and limit its use.
/// </summary>
public sealed class AdvertisingId
{
    private const string Key = "advertising_id";
    private const string LimitKey = "advertising_id_is_limited";
    private const string SilenceKey = "advertising_id_never_comes";

    public string Value
    {
        get
        {
            if (!Preferences.Has(Key))
            {
                Renew();
            }

            return Preferences.GetText(Key);
        }
    }

    /// <summary>Whether the owner refuses to be followed by advertisers.</summary>
    public bool IsTrackingLimited
    {
        get => Preferences.GetInt(LimitKey) != 0;
        set => Keep(LimitKey, value);
    }

    /// <summary>Set to false, no request is answered, as happens on some phones. Programs ask once, at their start.</summary>
    public bool IsAnswering
    {
        get => Preferences.GetInt(SilenceKey) == 0;
        set => Keep(SilenceKey, !value);
    }

    /// <summary>Gives id and limit to the callback, on the main thread in a later frame.</summary>
    public void Request(Action<string, bool> onAnswer)
    {
        if (IsAnswering)
        {
            MainThread.Post(() => onAnswer(Value, IsTrackingLimited));
        }
    }

    public void Renew()
    {
        Preferences.SetText(Key, Guid.NewGuid().ToString("D"));
        Preferences.SaveSoon();
    }

    private static void Keep(string key, bool value)
    {
        Preferences.SetInt(key, value ? 1 : 0);
        Preferences.SaveSoon();
    }
}
