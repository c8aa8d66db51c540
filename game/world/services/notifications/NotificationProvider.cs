using Nexo;
using Vrelworks.Framework.Core.Scene;
using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Services.Notification;

namespace Vrelworks.Orchado;

/// <summary>Schedules reminders when the player leaves the game, and takes them back when the player returns.</summary>
public class NotificationProvider : AbstractService, INotification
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

    public bool isEnabled
    {
        get => _isEnabled;
        set
        {
            if (value != _isEnabled)
            {
                EngineConsole.Log($"[NotificationProvider] {(value ? "Enabling" : "Disabling")} notifications!");
                _isEnabled = value;
                GameServices.GetDB().SetBool(nameof(SettingsType.NOTIFICATIONS_ENABLED), value, true);
                ClearBadge();
            }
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
        _notificationService = GameServices.GetNotificationService();
        _notificationService.Initialization();
        _isEnabled = GameServices.GetDB().GetBool(nameof(SettingsType.NOTIFICATIONS_ENABLED), true);
        ClearBadge();
        SceneAttachment.AddPauseListener(OnPause);
    }

    public void RegisterNotificationService() => NotificationPermission.Request();

    public void OnPause(bool pauseStatus)
    {
        if (pauseStatus && _isEnabled)
        {
            SetNotifications();
        }
        else
        {
            ClearBadge();
        }
    }

    /// <summary>Schedules all reminders that apply now.</summary>
    public void SetNotifications()
    {
        Schedule(Reminder.NextDay, TimeSpan.FromDays(1));
        Schedule(Reminder.AfterThreeDays, TimeSpan.FromDays(3));
        Schedule(Reminder.AfterAWeek, TimeSpan.FromDays(7));
        if (GameServices.GetOrders().getCooldownUntilFullOrNull() is { } untilFull)
        {
            Schedule(Reminder.OrdersReady, untilFull);
        }

        if (CropUtils.GetLongestRemainingFillTime() is > 0 and var seconds)
        {
            Schedule(Reminder.HarvestReady, TimeSpan.FromSeconds(seconds));
        }
    }

    public void SetTimedNotification(DateTime targetTime, string body, int id) => _notificationService.Schedule(new MobileNotificationBuilder()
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
        .SetFireTime(targetTime));

    /// <summary>Takes back what is shown and what was still to come.</summary>
    public void ClearBadge()
    {
        _notificationService.CancelAllNotification();
        _notificationService.CancelAllSchedule();
    }

    public void Destroy() => SceneAttachment.RemovePauseListener(OnPause);

    private void Schedule(Reminder reminder, TimeSpan delay)
    {
        var time = Clock.UtcNow + delay;
        SetTimedNotification(time, reminder.Texts[Dice.Range(0, reminder.Texts.Length)], reminder.Id);
        if (reminder.TimeKey != null)
        {
            GameServices.GetDB().SetLong(reminder.TimeKey, Util.GetTimestampFromDateTime(time), false);
        }
    }
}
