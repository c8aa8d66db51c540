using Nexo;

namespace Outside.Notifications;

/// <summary>A question to the owner of the device.</summary>
public sealed class PermissionRequest
{
    public PermissionStatus Status { get; private set; }

    /// <summary>Nobody is asked who has answered already.</summary>
    internal static PermissionRequest Ask(string permission)
    {
        var request = new PermissionRequest();
        if (Permissions.FindResult(permission) is { } known)
        {
            request.Status = known == PermissionResult.Granted ? PermissionStatus.Granted : PermissionStatus.Denied;
            return request;
        }

        Permissions.Request(permission, Deny, Deny, _ => request.Status = PermissionStatus.Granted);
        return request;

        void Deny(string _) => request.Status = PermissionStatus.Denied;
    }
}
