namespace Vrelworks.Framework.Services.Qdk;

/// <summary>By what the tracking service is known to those who list the studio's services.</summary>
public static class QTrackServiceConsts
{
    public const string SdkVersion = "1.9.0";
    public const string ServiceModuleName = "QTRACK";
}
