using Nexo;

namespace Outside.Notifications;

/// <summary>
/// Simulates a push service on a desktop. It provides a token, which is stored in the player's data folder, but never receives messages.
/// </summary>
public sealed class DesktopPushService : IPushService
{
    private const string Key = "desktop_push_token";
    private const int ServiceMissing = 1;
    private int _availability;

    /// <summary>
    /// The status code of the simulated push service. Always "missing" if the simulated phone has no Google Play services.
    /// </summary>
    public int Availability
    {
        get => PlatformServices.Phone.HasPlayServices ? _availability : ServiceMissing;
        set => _availability = value;
    }

    public string GetToken()
    {
        if (!Preferences.Has(Key))
        {
            Preferences.SetText(Key, Guid.NewGuid().ToString("N"));
        }

        return Preferences.GetText(Key);
    }

    /// <summary>Discards the push token, so that the program receives a new one. Real push services do this occasionally.</summary>
    public void RenewToken() => Preferences.Delete(Key);
}
