/*
 * Collects the properties of a notification through setters that return the same instance, and
 * turns them into the platform's notification in Build. The adapter calls Build when it sends the
 * notification, and also uses the builder to describe the notification that the player last
 * opened. Nothing is validated or computed before Build, so the setters may be called in any
 * order, and the last value wins.
 */
namespace Vrelworks.Framework.Services.Notification;

/// <summary>Builds a notification with chained calls.</summary>
public class MobileNotificationBuilder : INotificationBuilder
{
    /// <summary>Lets the device choose the ID of the notification.</summary>
    public const int AutomaticId = -1;

    public string? Identifier { get; private set; }

    /// <summary>
    /// Stays 0 unless SetId is called. Pass AutomaticId explicitly to let the device choose.
    /// </summary>
    public int Id { get; private set; }

    public string? Title { get; private set; }

    public string? Text { get; private set; }

    public string? Category { get; private set; }

    public TimeSpan Delay { get; private set; }

    public DateTime FireTime { get; private set; }

    public bool ShowInForeground { get; private set; } = true;

    public AndroidNotificationExtension? AndroidNotificationExtension { get; private set; }

    public IOSNotificationExtension? IOSNotificationExtension { get; private set; }

    public MobileNotificationBuilder SetIdentifier(string? identifier)
    {
        Identifier = identifier;
        return this;
    }

    public MobileNotificationBuilder SetId(int id)
    {
        Id = id;
        return this;
    }

    public MobileNotificationBuilder SetTitle(string? title)
    {
        Title = title;
        return this;
    }

    public MobileNotificationBuilder SetText(string? text)
    {
        Text = text;
        return this;
    }

    public MobileNotificationBuilder SetCategory(string? category)
    {
        Category = category;
        return this;
    }

    public MobileNotificationBuilder SetFireTime(DateTime fireTime)
    {
        FireTime = fireTime;
        return this;
    }

    /// <summary>
    /// The delay counts from FireTime, not from the current time, so FireTime has to be set as
    /// well. A fire time of 18:00 with a delay of two hours gives 20:00.
    /// </summary>
    public MobileNotificationBuilder SetDelay(TimeSpan delayTime)
    {
        Delay = delayTime;
        return this;
    }

    public MobileNotificationBuilder SetShowInForeground(bool value)
    {
        ShowInForeground = value;
        return this;
    }

    public MobileNotificationBuilder SetAndroidNotificationExtension(AndroidNotificationExtension? androidNotificationExtension)
    {
        AndroidNotificationExtension = androidNotificationExtension;
        return this;
    }

    public MobileNotificationBuilder SetIOSNotificationExtension(IOSNotificationExtension? iOSNotificationExtension)
    {
        IOSNotificationExtension = iOSNotificationExtension;
        return this;
    }

    /// <summary>
    /// Missing texts and icons become empty strings, and AutoCancel is true without an Android
    /// extension. Data carries the identifier, from which the adapter's
    /// GetLastRespondedNotification fills Identifier again.
    /// </summary>
    public Outside.Notifications.Notification Build() => new(Title ?? "", Text ?? "", FireTime + Delay)
    {
        LargeIcon = AndroidNotificationExtension?.LargeIcon ?? "",
        SmallIcon = AndroidNotificationExtension?.SmallIcon ?? "",
        SortKey = AndroidNotificationExtension?.SortKey ?? "",
        AutoCancel = AndroidNotificationExtension?.AutoCancel ?? true,
        Data = Identifier ?? "",
        ShowsInForeground = ShowInForeground,
    };
}
