/*
 * Sends local notifications to the device's notification centre and holds them back until the
 * player has answered the permission request. Initialization must run first: it creates the
 * channel and subscribes to received notifications, which OnReceived passes on as an event.
 * Schedule sends at once if a grant is stored. Otherwise it goes through AskPermission, whose
 * coroutine polls for the answer, stores a grant and then runs the waiting callbacks. The
 * cancellation count links Schedule and CancelAllSchedule, so that a notification cancelled while
 * the player is deciding is not sent afterwards.
 */
using System.Collections;
using Nexo;
using Outside;
using Outside.Notifications;
using Vrelworks.Framework.Core.Scene;
using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Logging;
using Vrelworks.Framework.Services.Persistence;

namespace Vrelworks.Framework.Services.Notification;

/// <summary>Schedules notifications on the device, and requests the player's permission.</summary>
public sealed class MobileNotificationAdapter : INotificationAdapter, IDisposable
{
    /// <summary>
    /// RequestPermission writes this key only after a grant. A refusal leaves it unset, so the next
    /// call of AskPermission makes a new request.
    /// </summary>
    public const string PERMISSION_DENIED_AND_DO_NOT_ASK_AGAIN = "PERMISSION_DENIED_AND_DO_NOT_ASK_AGAIN";

    private const NotificationPresentation DefaultPresentation =
        NotificationPresentation.Alert | NotificationPresentation.Badge | NotificationPresentation.Sound;

    private readonly Logger _logger = Logger.Factory.Create<MobileNotificationAdapter>();
    private readonly INotificationCentre _notificationCentre = PlatformServices.Notifications;
    /// <summary>
    /// Holds the callbacks of callers that asked while a request was already running. The callback
    /// of the caller that started the request is passed to the coroutine instead.
    /// </summary>
    private readonly Queue<Action> _completers = [];
    /// <summary>
    /// True from the start of a request until its answer, so that two requests never run at the
    /// same time.
    /// </summary>
    private bool _isProcessInAskPermission;

    /// <summary>
    /// The number of times that all scheduled notifications have been cancelled. Notifications that are still waiting for the player's
    /// permission are dropped if this number has changed in the meantime.
    /// </summary>
    private int _cancellationCount;

    public event EventHandler<NotificationEventArgs>? OnLocalNotificationReceived;

    /// <summary>
    /// The channel is created from these values during initialization, so set them before that.
    /// Notifications are sent to the ID that this property has at the time of sending.
    /// </summary>
    public string ChannelId { get; set; } = "notification_channel_1";

    public string ChannelName { get; set; } = "Notification Channel";

    public string ChannelDescription { get; set; } = "Notification Channel Desc";

    public bool IsInitialized { get; private set; }

    /// <summary>
    /// Whether the player has allowed notifications. The name of the stored key says the opposite, but existing installations rely on it.
    /// </summary>
    public bool IsAskedPermission => Storage.GetBool(PERMISSION_DENIED_AND_DO_NOT_ASK_AGAIN, false);

    /// <summary>
    /// Looked up on every access, so the persistency service must be registered before the
    /// permission is first read, but not before the adapter is created.
    /// </summary>
    private static IPersistencyService Storage => ServiceLocator.Instance.GetService<IPersistencyService>();

    public void Initialization() => Initialization(DefaultPresentation);

    public void Initialization(NotificationPresentation notificationPresentation) =>
        Initialization(ChannelId, ChannelName, ChannelDescription, notificationPresentation);

    /// <summary>Creates the notification channel, and starts to receive notifications.</summary>
    public void Initialization(string channelId, string channelName, string channelDescription, NotificationPresentation notificationPresentation)
    {
        // A second run would subscribe OnReceived again, and the event would then be raised twice
        // for one notification. The arguments of a repeated call are ignored.
        if (IsInitialized)
        {
            _logger.Info("Adapter already initialized.");
            return;
        }

        // Keeps the properties equal to the channel that is created below, because
        // ScheduleOnDevice sends to ChannelId.
        ChannelId = channelId;
        ChannelName = channelName;
        ChannelDescription = channelDescription;
        _notificationCentre.Initialize(notificationPresentation, new NotificationChannel(channelId, channelName, channelDescription));
        _notificationCentre.Received += OnReceived;
        _logger.Info("Mobile notification settings up");
        // Set after the steps that can throw, so a failed initialization can be tried again.
        IsInitialized = true;
        _logger.Info("Mobile notification initialized");
    }

    /// <summary>
    /// Runs the callback immediately if a grant is stored, and otherwise after the player has
    /// answered. Before initialization, it logs an error and returns without running the callback.
    /// </summary>
    public void AskPermission(Action? completer = null)
    {
        if (!IsInitialized)
        {
            _logger.Error("Mobile notification is not initialized yet.");
            return;
        }

        var isGranted = IsAskedPermission;
        _logger.Info("Permission is asked before: {0}.", isGranted);
        if (isGranted)
        {
            completer?.Invoke();
            return;
        }

        _logger.Info("Ask permission is in process {0}.", _isProcessInAskPermission);
        if (!_isProcessInAskPermission)
        {
            _logger.Info("Permission request started");
            _isProcessInAskPermission = true;
            SceneAttachment.AttachCoroutine(RequestPermission(completer));
        }
        else if (completer != null)
        {
            _logger.Info("Ask permission is in process. Completer added to queue.");
            _completers.Enqueue(completer);
        }
    }

    public void Schedule(INotificationBuilder builder)
    {
        if (IsAskedPermission)
        {
            ScheduleOnDevice(builder);
            return;
        }

        // Remembered now and compared when the answer arrives. If the count is 2 here and
        // CancelAllSchedule raises it to 3 in the meantime, the notification is dropped. The
        // builder is not read until then, so changes made to it while waiting still take effect.
        var cancellationCountAtRequest = _cancellationCount;
        AskPermission(() =>
        {
            var isCancelled = cancellationCountAtRequest != _cancellationCount;
            if (!isCancelled)
            {
                ScheduleOnDevice(builder);
            }
        });
    }

    public void CancelAllNotification()
    {
        _notificationCentre.RemoveShown();
        _logger.Info("Cancel all local notification");
    }

    public void CancelAllSchedule()
    {
        // CancelScheduled covers what the device already has, while the new count covers what is
        // still waiting for the permission.
        _cancellationCount++;
        _notificationCentre.CancelScheduled();
        _logger.Info("Cancel all local schedule notification");
    }

    /// <summary>Returns the notification that the player last tapped to open the game, or null if there is none.</summary>
    public MobileNotificationBuilder? GetLastRespondedNotification()
    {
        var notification = _notificationCentre.LastOpened;
        if (notification == null)
        {
            return null;
        }

        _logger.Info("Getting last responded Notification for Android");
        // Restores three properties only. The others keep the builder's defaults, so Id is 0 here
        // whatever ID the notification was sent with.
        return new MobileNotificationBuilder().SetIdentifier(notification.Data).SetTitle(notification.Title).SetText(notification.Text);
    }

    public void Dispose() => _notificationCentre.Received -= OnReceived;

    private IEnumerator RequestPermission(Action? completer)
    {
        var request = _notificationCentre.RequestPermission();
        // Checks the status again on each frame until the player has answered.
        while (request.Status == PermissionStatus.Pending)
        {
            yield return null;
        }

        _logger.Info("RequestPermission is done.");
        // Cleared before the callbacks run, so that a callback may start a new request after a
        // refusal.
        _isProcessInAskPermission = false;
        if (request.Status == PermissionStatus.Granted)
        {
            // The name of the key says the opposite, but existing installations rely on it.
            Storage.SetBool(PERMISSION_DENIED_AND_DO_NOT_ASK_AGAIN, true, flush: false);
            // Saves the grant before the callbacks run, so they already see IsAskedPermission as
            // true.
            Storage.PersistData();
        }

        if (_completers.Count > 0)
        {
            _logger.Info("AllCompleter are dequeuing.");
            // Callers that joined later are served first, in the order in which they asked. The
            // caller that started the request follows at the end.
            while (_completers.TryDequeue(out var waitingCompleter))
            {
                SafeInvoker.Run(waitingCompleter);
            }
        }

        completer?.Invoke();
    }

    private void ScheduleOnDevice(INotificationBuilder builder)
    {
        var notification = builder.Build();
        // With any other value the caller's ID is passed along, which lets a later notification
        // with that ID replace this one.
        if (builder.Id == MobileNotificationBuilder.AutomaticId)
        {
            _notificationCentre.Send(notification, ChannelId);
            _logger.Info("Android Notification is scheduled without builderId.");
        }
        else
        {
            _notificationCentre.Send(notification, ChannelId, builder.Id);
            _logger.Info("Android Notification is scheduled with builderId :{0}", builder.Id);
        }

        _logger.Info(
            "Scheduled local notification[{0}, {1}] [{2}, {3}] at {4} Original date {5}",
            builder.Category,
            builder.Title,
            builder.Id,
            builder.Identifier,
            notification.ShownAt,
            builder.FireTime);
    }

    private void OnReceived(Outside.Notifications.Notification notification)
    {
        _logger.Info("Notification received.");
        OnLocalNotificationReceived?.Invoke(this, new NotificationEventArgs(notification));
    }
}
