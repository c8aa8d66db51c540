namespace Vrelworks.Framework.Services.Qdk;

/// <summary>By what the service for e-mail is known to those who list the studio's services.</summary>
public static class QMessagingServiceConsts
{
    public const string SdkVersion = "1.9.0";
    public const string ServiceModuleName = "QMESSAGING";
}
