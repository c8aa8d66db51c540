/*
 * Wraps objects of the plug-in, each created through NativeInterface along with its wrapper and
 * identified by Handle in later calls. PallixContext also keeps its attributes on this side, so
 * KeyExists needs no call to the plug-in. MediatorContext sends its type and parameters on
 * creation and can send a consent flag later, while AdClientConfigOptions only forwards what is
 * written to it.
 */
namespace Quenza.Ads;

/// <summary>Attributes of the app that determine its experiment variants.</summary>
public class PallixContext
{
    public NativeHandle Handle { get; } = NativeInterface.CreatePallixContext();

    public OrderedDictionary<string, string?> Attributes { get; } = [];

    /// <summary>
    /// Adding an existing key replaces its value. Use this method and RemoveAttribute for changes,
    /// because writing to Attributes directly does not reach the plug-in.
    /// </summary>
    public void AddAttribute(string key, string? value)
    {
        Attributes[key] = value;
        NativeInterface.AddAttributePallixContext(Handle, key, value);
    }

    public void RemoveAttribute(string key)
    {
        Attributes.Remove(key);
        NativeInterface.RemoveAttributePallixContext(Handle, key);
    }

    public bool KeyExists(string key) => Attributes.ContainsKey(key);
}

/// <summary>The ad mediator and its settings.</summary>
public class MediatorContext(MediatorType mediatorType, IDictionary<string, object?> parameters)
{
    private const string SDK_KEY = "sdk_key";

    public MediatorContext()
        : this(MediatorType.applovin, new Dictionary<string, object?>())
    {
    }

    public NativeHandle Handle { get; } = NativeInterface.CreateMediatorContext(mediatorType.ToNativeMediatorString(), parameters);

    /// <summary>
    /// Returns the last value assigned here. It is false at first, but that initial value is not
    /// sent to the plug-in; only an assignment is.
    /// </summary>
    public bool ShouldCallSetUserConsentFalse
    {
        get;
        set
        {
            field = value;
            NativeInterface.ShouldCallSetUserConsentFalse(Handle, value);
        }
    }

    /// <summary>
    /// The key entry is present even if sdkKey is null, unlike with the parameterless constructor,
    /// which passes an empty dictionary.
    /// </summary>
    public static MediatorContext CreateAppLovinMediatorAsDefault(string? sdkKey) =>
        new(MediatorType.applovin, new Dictionary<string, object?> { [SDK_KEY] = sdkKey });
}

/// <summary>Options of the ad plug-in. They can only be written, because the plug-in stores them.</summary>
public class AdClientConfigOptions
{
    public NativeHandle Handle { get; } = NativeInterface.CreateClientConfigOptions();

    public bool DevelopmentModeEnabled
    {
        set => NativeInterface.SetDevelopmentModeEnabled(Handle, value);
    }

    public bool StandInAdLoadEnabled
    {
        set => NativeInterface.SetStandInAdLoadEnabled(Handle, value);
    }

    public bool ContinueLoadingI12Enabled
    {
        set => NativeInterface.SetContinueLoadingEnabled(Handle, value);
    }

    public bool NetworksTestModeEnabled
    {
        set => NativeInterface.SetNetworksTestModeEnabled(Handle, value);
    }

    /// <summary>Has no effect, because the plug-in does not track purchases on this platform.</summary>
    public bool AutomatedInAppPurchaseTrackingEnabled
    {
        set { }
    }
}
