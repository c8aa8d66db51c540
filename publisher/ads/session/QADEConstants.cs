namespace Quenza.Ads;

public static class QADEConstants
{
    public const string SdkVersion = "13.5.0";

    public static string ToNativeMediatorString(this MediatorType mediatorType) => mediatorType.ToString();
}

/// <summary>
/// The SDK that mediates the ads of a session. The plug-in receives the names of these values and of the enumerations below as text, so
/// they must not change.
/// </summary>
public enum SDK
{
    unknown = 0,
    gam = 1,
    admob = 2,
    chartboost = 3,
    applovin = 4,
    none = 5,
}

/// <summary>The environment of the ad servers.</summary>
public enum QAPEnvironment
{
    staging = 0,
    production = 1,
}

/// <summary>The mediator used by default.</summary>
public enum Mediator
{
    gam = 0,
    admob = 1,
    applovin = 2,
    none = 3,
}

public enum MediatorType
{
    unknown = -1,
    gam = 0,
    admob = 1,
    applovin = 2,
    none = 3,
}
