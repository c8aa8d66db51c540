using Vrelworks.Framework.Core.Infra;

namespace Vrelworks.Framework.Services.Qdk;

public static class PlatformEnumExtension
{
    /// <summary>Returns the platform's name as used in requests to the web store.</summary>
    public static string ToQWebStorePlatform(this Platform platform) =>
        platform == Platform.NexoEditor ? "editor" : platform.ToRestString();
}
