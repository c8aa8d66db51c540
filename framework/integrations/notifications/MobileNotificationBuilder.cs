namespace Vrelworks.Framework.Services.Notification;

/// <summary>Describes a notification, one property after the other.</summary>
public class MobileNotificationBuilder
{
    public int Id { get; private set; }

    public string? Identifier { get; private set; }

    public string? Title { get; private set; }

    public string? Text { get; private set; }

    public string? Category { get; private set; }

    /// <summary>When it is shown; a time without a zone is the device's.</summary>
    public DateTime FireTime { get; private set; }

    public AndroidNotificationExtension? AndroidNotificationExtension { get; private set; }

    public IOSNotificationExtension? IOSNotificationExtension { get; private set; }

    public MobileNotificationBuilder SetId(int id)
    {
        Id = id;
        return this;
    }

    public MobileNotificationBuilder SetIdentifier(string identifier)
    {
        Identifier = identifier;
        return this;
    }

    public MobileNotificationBuilder SetTitle(string title)
    {
        Title = title;
        return this;
    }

    public MobileNotificationBuilder SetText(string text)
    {
        Text = text;
        return this;
    }

    public MobileNotificationBuilder SetCategory(string category)
    {
        Category = category;
        return this;
    }

    public MobileNotificationBuilder SetFireTime(DateTime fireTime)
    {
        FireTime = fireTime;
        return this;
    }

    public MobileNotificationBuilder SetAndroidNotificationExtension(AndroidNotificationExtension extension)
    {
        AndroidNotificationExtension = extension;
        return this;
    }

    public MobileNotificationBuilder SetIOSNotificationExtension(IOSNotificationExtension extension)
    {
        IOSNotificationExtension = extension;
        return this;
    }
}

public class AndroidNotificationExtension
{
    public string? LargeIcon { get; set; }

    public string? SmallIcon { get; set; }

    public string? SortKey { get; set; }

    /// <summary>Whether it goes when it is tapped.</summary>
    public bool AutoCancel { get; set; } = true;
}

public class IOSNotificationExtension;
