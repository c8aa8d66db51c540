/*
 * Fetches the Android device ID from a static Java helper, anew on each read.
 */
using Vrelworks.Framework.Logging;

namespace Vrelworks.Framework.Services.Compliance;

/// <summary>Reads the ID that the operating system has assigned to this program.</summary>
public sealed class DeviceIdAccessProvider : IPersonalDataAccessProvider
{
    private readonly Logger _logger = Logger.Factory.Create<DeviceIdAccessProvider>();

    public string Key => DataAccessLinks.DeviceIdKey;

    public bool HasInitializer() => false;

    /// <summary>
    /// Completes at once. HasInitializer returns false, so the identifier service does not queue
    /// this provider.
    /// </summary>
    public void Initialize(Action<bool, string?> completeCallback) => completeCallback(true, null);

    public AccessAuthorizationResult IsAccessAuthorized() => new(true);

    public object? Data()
    {
        // An exception from the Java call is logged and becomes null, so callers treat it like a
        // missing ID.
        try
        {
            return JavaInterop.GetClass("com.vrelworks.utilitylibrary.Utilities")
                .CallStatic<string>("GetAndroidID", JavaInterop.CurrentActivity);
        }
        catch (Exception e)
        {
            _logger.Fatal("Error getting Android device id.", e);
            return null;
        }
    }
}
