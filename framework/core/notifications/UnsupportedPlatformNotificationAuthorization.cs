/*
 * Answers every query with null or false and ignores every command.
 */
using Vrelworks.Framework.Services.Persistence;

namespace Vrelworks.Framework.Core.NotificationAuthorization;

/// <summary>The implementation for platforms without push notifications.</summary>
public class UnsupportedPlatformNotificationAuthorization : BaseNotificationAuthorization
{
    public override string? GetDeviceToken() => null;

    /// <summary>
    /// Leaves Storage null and IsInitialized false, since nothing here needs them.
    /// </summary>
    public override void Initialize(IPersistencyService db)
    {
    }

    public override void Register()
    {
    }

    public override bool IsRegistered() => false;

    public override bool IsAvailable() => false;

    public override bool HasPermission() => false;

    /// <summary>
    /// Skips the base method, so the token is neither logged nor stored.
    /// </summary>
    protected override void SetDeviceToken(string? token)
    {
    }
}
