using Vrelworks.Framework.Core.Infra;

namespace Vrelworks.Framework.Services.Qdk;

public static class PlatformEnumExtension
{
    /// <summary>The platform as the web store writes it.</summary>
    public static string ToQWebStorePlatform(this Platform platform) => platform == Platform.NexoEditor ? "editor" : platform.ToRestString();
}
