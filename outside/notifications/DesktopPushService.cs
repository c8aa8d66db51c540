using Nexo;

namespace Outside.Notifications;

/// <summary>No server sends messages to a desktop, but it has an address for them: one for each data folder.</summary>
public sealed class DesktopPushService : IPushService
{
    private const string Key = "desktop_push_token";
    private const int Missing = 1;
    private int _state;

    /// <summary>Whether messages could arrive; never without Google's services, with which they come.</summary>
    public int Availability
    {
        get => PlatformServices.Phone.HasPlayServices ? _state : Missing;
        set => _state = value;
    }

    public string GetToken()
    {
        if (!Preferences.Has(Key))
        {
            Preferences.SetText(Key, Guid.NewGuid().ToString("N"));
        }

        return Preferences.GetText(Key);
    }

    /// <summary>Gives the installation a new address, as the service does from time to time.</summary>
    public void RenewToken() => Preferences.Delete(Key);
}
