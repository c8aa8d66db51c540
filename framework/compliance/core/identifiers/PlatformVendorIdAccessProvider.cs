using System.Collections;
using Nexo;
using Outside.Phone;
using Vrelworks.Framework.Core.Scene;
using Vrelworks.Framework.Logging;

namespace Vrelworks.Framework.Services.Compliance;

/// <summary>Reads the ID that all apps of the same vendor share on this device.</summary>
/// <param name="useAppSetIDForVendorIDForAndroid">
/// Whether to use the app set ID, which takes some time to load, instead of the Android ID.
/// </param>
public sealed class PlatformVendorIdAccessProvider(bool useAppSetIDForVendorIDForAndroid) : IPersonalDataAccessProvider
{
    /// <summary>The time limit for loading the app set ID, in real seconds.</summary>
    /// <remarks>Counts towards the three seconds that startup may wait for servers if it can continue with stored responses.</remarks>
    internal const float AppSetIdTimeout = 2.5f;

    private const int ApplicationScope = 1;
    private const int DeveloperScope = 2;
    private readonly Logger _logger = Logger.Factory.Create<PlatformVendorIdAccessProvider>();

    public string Key => DataAccessLinks.PlatformVendorIdKey;

    private static JavaClass Plugin => JavaInterop.GetClass("com.vrelworks.compliance.appset.AppSetIDPlugin");

    /// <summary>Starts loading the app set ID. Called before the first scene, so that the ID is available when it is needed.</summary>
    public static void PreLoadAppSetID()
    {
        try
        {
            Plugin.CallStatic("preLoad");
        }
        catch (Exception e)
        {
            EngineConsole.LogError($"AppSetID preload has failed: {e}");
        }
    }

    public bool HasInitializer() => useAppSetIDForVendorIDForAndroid;

    /// <summary>Waits for the app set ID. Fails if the phone does not respond in time.</summary>
    public void Initialize(Action<bool, string?> completeCallback)
    {
        if (!useAppSetIDForVendorIDForAndroid)
        {
            completeCallback(true, null);
            return;
        }

        PreLoadAppSetID();
        if (FindLoadResult() is { } loadResult)
        {
            completeCallback(loadResult.IsLoaded, loadResult.Error);
            return;
        }

        SceneAttachment.AttachCoroutine(WaitForPlugin(completeCallback));
    }

    public AccessAuthorizationResult IsAccessAuthorized() => new(true);

    public object? Data()
    {
        if (!IsAccessAuthorized().Authorized)
        {
            return "";
        }

        return useAppSetIDForVendorIDForAndroid ? ReadAppSetId() : ReadAndroidId();
    }

    private static IEnumerator WaitForPlugin(Action<bool, string?> completeCallback)
    {
        var startTime = Time.RealTime;
        var loadResult = FindLoadResult();
        while (loadResult == null && Time.RealTime - startTime < AppSetIdTimeout)
        {
            yield return null;
            loadResult = FindLoadResult();
        }

        if (loadResult == null)
        {
            completeCallback(false, $"The app set ID was not loaded within {AppSetIdTimeout} seconds.");
        }
        else
        {
            completeCallback(loadResult.Value.IsLoaded, loadResult.Value.Error);
        }
    }

    /// <summary>Returns whether the app set ID was loaded, or null while it is still loading.</summary>
    private static (bool IsLoaded, string? Error)? FindLoadResult()
    {
        try
        {
            if (Plugin.CallStatic<bool>("isLoaded"))
            {
                return (true, null);
            }

            if (Plugin.CallStatic<bool>("isFailed"))
            {
                return (false, "Failed with internal native exception. Please check logs.");
            }

            return null;
        }
        catch (Exception e)
        {
            return (false, "Failed with system exception: " + e.Message);
        }
    }

    private string? ReadAppSetId()
    {
        try
        {
            var plugin = Plugin;
            switch (plugin.CallStatic<int>("getScope"))
            {
                case ApplicationScope:
                    _logger.Warn("AppSetID scope is Application which is not accepted on Production.");
                    break;
                case DeveloperScope:
                    _logger.Debug("AppSetID scope is Developer.");
                    break;
            }

            var id = plugin.CallStatic<string>("getId");
            if (id == null)
            {
                _logger.Fatal("Error getting Android IDFV - AppSetID query has failed with an unknown reason.");
            }

            return id;
        }
        catch (Exception e)
        {
            _logger.Fatal("Error getting Android IDFV - AppSetID.", e);
            return "";
        }
    }

    private string? ReadAndroidId()
    {
        try
        {
            return JavaInterop.GetClass("android.provider.Settings$Secure")
                .CallStatic<string>("getString", JavaInterop.CurrentActivity.Call<JavaObject>("getContentResolver"), "android_id");
        }
        catch (Exception e)
        {
            _logger.Fatal("Error getting Android IDFV - ANDROID_ID.", e);
            return null;
        }
    }
}
