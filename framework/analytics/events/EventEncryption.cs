using Vrelworks.Framework.Core.Infra;

namespace Vrelworks.Framework.Services.Analytics.Events;

/// <summary>The key and initialization vector for all files that the event SDK encrypts on the device.</summary>
internal static class EventEncryption
{
    public static string Key => Secrets.Get("analytics-key");

    public static byte[] IV => Convert.FromHexString(Secrets.Get("analytics-iv"));
}
