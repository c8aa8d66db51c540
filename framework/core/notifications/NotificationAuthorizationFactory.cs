/*
 * Builds a new NotificationAuthorization on each call; BaseNotificationAuthorization.Instance
 * caches the one it gets.
 */
namespace Vrelworks.Framework.Core.NotificationAuthorization;

public static class NotificationAuthorizationFactory
{
    public static BaseNotificationAuthorization Create() => new NotificationAuthorization();
}
