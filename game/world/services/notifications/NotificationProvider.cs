using Nexo;
using Vrelworks.Framework.Core.Scene;
using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Services.Notification;

namespace Vrelworks.Orchado;

/// <summary>Schedules notifications when the player leaves the game, and cancels them when the player returns.</summary>
public partial class NotificationProvider : AbstractService, INotification
{
    public const int ID_1D_NOTIFICATION = 1;
    public const int ID_3D_NOTIFICATION = 3;
    public const int ID_7D_NOTIFICATION = 7;
    public const int ID_ORDERS_READY_NOTIFICATION = 10;
    public const int ID_HARVEST_READY_NOTIFICATION = 100;

    public const string KEY_D1_TIMESTAMP = "n_day1timestamp";
    public const string KEY_D3_TIMESTAMP = "n_day3timestamp";
    public const string KEY_D7_TIMESTAMP = "n_day7timestamp";

    private INotificationService _notificationService = null!;
    private bool _isEnabled;

    // The Unix times of the last scheduled notifications, in seconds. 0 if a notification was cancelled.
    private long day1timestamp;
    private long day3timestamp;
    private long day7timestamp;
    private long ordersReadyTimestamp;
    private long harvestReadyTimestamp;

    public bool isEnabled
    {
        get => _isEnabled;
        set
        {
            // The new and the old value.
            EngineConsole.Log($"{value} {_isEnabled}");
            if (value == _isEnabled)
            {
                return;
            }

            EngineConsole.Log($"[NotificationProvider] {(value ? "Enabling" : "Disabling")} notifications!");
            _isEnabled = value;
            GameServices.GetDB().SetBool(nameof(SettingsType.NOTIFICATIONS_ENABLED), value, flush: true);
            // If notifications are enabled again, they are scheduled at the next pause. If they were already disabled when the game
            // started, pauses schedule them only from the next run on.
            CancelAll();
        }
    }

    public void Awake()
    {
    }

    public void Start()
    {
    }

    public void Init()
    {
        var storage = GameServices.GetDB();
        _notificationService = GameServices.GetNotificationService();
        _notificationService.Initialization();
        _isEnabled = storage.GetBool(nameof(SettingsType.NOTIFICATIONS_ENABLED), true);
        day1timestamp = storage.GetLong(KEY_D1_TIMESTAMP, 0);
        day3timestamp = storage.GetLong(KEY_D3_TIMESTAMP, 0);
        day7timestamp = storage.GetLong(KEY_D7_TIMESTAMP, 0);
        ClearBadge();
        if (_isEnabled)
        {
            StartService();
        }
    }

    /// <summary>Starts the service. From then on, it schedules notifications whenever the game is paused.</summary>
    public void StartService()
    {
        CancelAll();
        SceneAttachment.AddPauseListener(OnPause);
    }

    /// <summary>
    /// Schedules the notifications when the game is paused, and cancels them when it resumes. If notifications are disabled, cancels them
    /// in both cases.
    /// </summary>
    public void OnPause(bool pauseStatus)
    {
        if (pauseStatus && _isEnabled)
        {
            SetNotifications();
        }
        else
        {
            CancelAll();
            ClearBadge();
        }
    }

    /// <summary>Schedules all notifications that apply to the current state of the farm.</summary>
    public void SetNotifications()
    {
        day1timestamp = Schedule(ReminderNotification.AfterOneDay, TimeSpan.FromDays(1));
        day3timestamp = Schedule(ReminderNotification.AfterThreeDays, TimeSpan.FromDays(3));
        day7timestamp = Schedule(ReminderNotification.AfterAWeek, TimeSpan.FromDays(7));
        var timeUntilOrdersAreFull = GameServices.GetOrders().getCooldownUntilFullOrNull();
        if (timeUntilOrdersAreFull != null)
        {
            ordersReadyTimestamp = Schedule(ReminderNotification.OrdersReady, timeUntilOrdersAreFull.Value);
        }

        var secondsUntilHarvest = CropUtils.GetLongestRemainingFillTime();
        if (secondsUntilHarvest > 0)
        {
            harvestReadyTimestamp = Schedule(ReminderNotification.HarvestReady, TimeSpan.FromSeconds(secondsUntilHarvest));
        }
    }

    public void SetTimedNotification(DateTime targetTime, string body, int id)
    {
        var notification = new MobileNotificationBuilder()
            .SetId(id)
            .SetIdentifier($"{id}")
            .SetTitle(Application.ProductName)
            .SetText(body)
            .SetCategory($"{Application.ProductName}Category")
            .SetAndroidNotificationExtension(new AndroidNotificationExtension
            {
                LargeIcon = "ic_launcher",
                SmallIcon = "ic_stat_basket",
                SortKey = $"{id}",
                AutoCancel = true,
            })
            .SetIOSNotificationExtension(new IOSNotificationExtension())
            .SetFireTime(targetTime)
            // Videos and web pages also pause the game, but the player does not need a reminder while they are looking at one.
            .SetShowInForeground(false);
        _notificationService.Schedule(notification);
    }

    /// <summary>
    /// Removes visible notifications, and resets the stored times of scheduled notifications. To cancel the scheduled notifications as
    /// well, call <see cref="ClearBadge"/>.
    /// </summary>
    public void CancelAll()
    {
        ResetIfPending(ref day1timestamp);
        ResetIfPending(ref day3timestamp);
        ResetIfPending(ref day7timestamp);
        ResetIfPending(ref ordersReadyTimestamp);
        ResetIfPending(ref harvestReadyTimestamp);
        _notificationService.CancelAllNotification();
    }

    /// <summary>Removes visible notifications and cancels scheduled ones.</summary>
    public void ClearBadge()
    {
        _notificationService.CancelAllNotification();
        _notificationService.CancelAllSchedule();
    }

    public void Destroy()
    {
        // The player is leaving the game, so notifications are scheduled as in a pause.
        SceneAttachment.RemovePauseListener(OnPause);
        CancelAll();
        if (_isEnabled)
        {
            SetNotifications();
        }

        var storage = GameServices.GetDB();
        storage.SetLong(KEY_D1_TIMESTAMP, day1timestamp, flush: true);
        storage.SetLong(KEY_D3_TIMESTAMP, day3timestamp, flush: true);
        storage.SetLong(KEY_D7_TIMESTAMP, day7timestamp, flush: true);
    }

    private static void ResetIfPending(ref long timestamp)
    {
        var isPending = timestamp > Util.GetTime();
        if (isPending)
        {
            timestamp = 0;
        }
    }

    /// <summary>
    /// Schedules a notification with one of its texts, selected at random. Returns the Unix time (in seconds) at which it will appear.
    /// </summary>
    private long Schedule(ReminderNotification reminder, TimeSpan delay)
    {
        var time = Clock.UtcNow + delay;
        var text = reminder.Texts[GameRandom.Range(0, reminder.Texts.Length)];
        SetTimedNotification(time, text, reminder.Id);
        return Util.GetTimestampFromDateTime(time);
    }
}
