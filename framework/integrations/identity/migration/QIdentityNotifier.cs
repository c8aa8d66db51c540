using Vrelworks.Framework.Logging;

namespace Vrelworks.Framework.Services.Qdk;

/// <summary>Passes the player's IDs on other networks from the game to the account migration. Notifies its listeners only once.</summary>
public class QIdentityNotifier
{
    private readonly Logger _logger = Logger.Factory.Create<QIdentityNotifier>();
    private readonly List<AuthData> _authDataList = [];
    private bool _isNotified;

    public event EventHandler<QIdentifyNotifierEventArgs>? OnNotify;

    public string? CloudQid { get; private set; }

    public QIdentityNotifier SetFacebookId(string? id) => SetProviderId(AuthData.Facebook, id);

    public QIdentityNotifier SetAppleId(string? id) => SetProviderId(AuthData.Apple, id);

    public QIdentityNotifier SetCloudQid(string? cloudQid)
    {
        if (cloudQid?.Length == 0)
        {
            throw new ArgumentException("CloudQid cannot be empty. Please use null value instead to avoid parameter entry.", nameof(cloudQid));
        }

        CloudQid = cloudQid;
        return this;
    }

    public void Notify()
    {
        WarnIfEmpty();
        if (_isNotified)
        {
            _logger.Warn("Notifier has been invoked already.");
            return;
        }

        _isNotified = true;
        _logger.Debug("Notifying auth data");
        OnNotify?.Invoke(this, CreateEventArgs());
    }

    /// <summary>
    /// Runs an action with the player's IDs as soon as the game has provided them. Returns whether the action has already run.
    /// </summary>
    public bool WhenNotifiedOnce(Action<AuthData[], string?> onNotify)
    {
        if (_isNotified)
        {
            _logger.Debug("Auth data has been notified once already.");
            WarnIfEmpty();
            onNotify([.. _authDataList], CloudQid);
            return true;
        }

        _logger.Debug("Waiting for to be notified.");
        OnNotify += HandleNotification;
        return false;

        void HandleNotification(object? sender, QIdentifyNotifierEventArgs args)
        {
            OnNotify -= HandleNotification;
            onNotify(args.AuthDataList, args.CloudQid);
        }
    }

    private QIdentityNotifier SetProviderId(string provider, string? id)
    {
        var index = _authDataList.FindIndex(login => login.Provider == provider);
        if (index >= 0)
        {
            _logger.Debug("Overriding existing provider " + provider + " value to " + id);
            _authDataList[index] = new AuthData(provider, id);
        }
        else
        {
            _logger.Debug("Adding new provider " + provider + " value as " + id);
            _authDataList.Add(new AuthData(provider, id));
        }

        return this;
    }

    private QIdentifyNotifierEventArgs CreateEventArgs() => new([.. _authDataList], CloudQid);

    private void WarnIfEmpty()
    {
        if (_authDataList.Count == 0)
        {
            _logger.Warn(
                "Notifying empty data list. If there is no linked Facebook or Apple login, then it is fine. Otherwise migration will be faulty.");
        }
    }
}
