using Vrelworks.Framework.Core.Services.Base;

namespace Vrelworks.Orchado;

/// <summary>Schedules notifications that remind the player of the farm while the game is in the background.</summary>
public interface INotification : IService
{
    /// <summary>Whether the player wants to receive notifications.</summary>
    bool isEnabled { get; set; }

    void Init();

    /// <summary>Requests permission to show notifications, unless it has been granted or permanently denied.</summary>
    void RegisterNotificationService();
}
