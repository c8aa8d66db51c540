namespace Vrelworks.Framework.Services.Notification;

/// <summary>Describes a notification.</summary>
public interface INotificationBuilder
{
    /// <summary>Comes back when the player answers.</summary>
    string? Identifier { get; }

    /// <summary>A later notification of the same number replaces it; -1 lets the device choose one.</summary>
    int Id { get; }

    string? Title { get; }

    string? Text { get; }

    string? Category { get; }

    /// <summary>Added to <see cref="FireTime"/>.</summary>
    TimeSpan Delay { get; }

    /// <summary>When it is shown; a time without a zone is the device's.</summary>
    DateTime FireTime { get; }

    /// <summary>Whether it is shown also while the game is played.</summary>
    bool ShowInForeground { get; }

    AndroidNotificationExtension? AndroidNotificationExtension { get; }

    IOSNotificationExtension? IOSNotificationExtension { get; }

    /// <summary>The notification as the device takes it.</summary>
    Outside.Notifications.Notification Build();
}
