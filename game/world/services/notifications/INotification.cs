using Vrelworks.Framework.Core.Services.Base;

namespace Vrelworks.Orchado;

/// <summary>Reminds the player of the farm while the game is away.</summary>
public interface INotification : IService
{
    /// <summary>Whether the player wants reminders.</summary>
    bool isEnabled { get; set; }

    void Init();

    /// <summary>Asks the owner of the device whether the game may show notifications, unless that is settled.</summary>
    void RegisterNotificationService();
}
