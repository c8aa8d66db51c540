using Nexo;

namespace Outside.Notifications;

/// <summary>A request for one of the device's permissions.</summary>
public sealed class PermissionRequest
{
    public PermissionStatus Status { get; private set; }

    /// <summary>Requests a permission. The owner of the device is asked only if they have not decided before.</summary>
    internal static PermissionRequest Start(string permission)
    {
        var request = new PermissionRequest();
        if (Permissions.FindResult(permission) is { } earlierResult)
        {
            request.Status = earlierResult == PermissionResult.Granted ? PermissionStatus.Granted : PermissionStatus.Denied;
            return request;
        }

        Permissions.Request(
            permission, onDenied: Deny, onDeniedPermanently: Deny, onGranted: _ => request.Status = PermissionStatus.Granted);
        return request;

        void Deny(string deniedPermission) => request.Status = PermissionStatus.Denied;
    }
}
