namespace Vrelworks.Framework.Services.Qdk;

/// <summary>The name and version of the VIP service, as shown in lists of the studio's services.</summary>
public static class QVipServiceConsts
{
    public const string SdkVersion = "1.9.0";
    public const string ServiceModuleName = "QVIP";
}
