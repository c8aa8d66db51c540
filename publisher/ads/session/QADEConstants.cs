namespace Quenza.Ads;

public static class QADEConstants
{
    public const string SdkVersion = "13.5.0";

    public static string ToNativeMediatorString(this MediatorType mediatorType) => mediatorType.ToString();
}

/// <summary>
/// The SDK that mediates the ads of a session. The ad plug-in uses the names of the values, so they must not change.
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

/// <summary>The environment of the ad servers. The ad plug-in uses the names of the values, so they must not change.</summary>
public enum QAPEnvironment
{
    staging = 0,
    production = 1,
}

/// <summary>The ad mediators that can be selected. The ad plug-in uses the names of the values, so they must not change.</summary>
public enum Mediator
{
    gam = 0,
    admob = 1,
    applovin = 2,
    none = 3,
}

/// <summary>The type of an ad mediator. The ad plug-in uses the names of the values, so they must not change.</summary>
public enum MediatorType
{
    unknown = -1,
    gam = 0,
    admob = 1,
    applovin = 2,
    none = 3,
}
