using Outside;
using Outside.Phone;

namespace Vrelworks.Framework.Services.Compliance;

/// <summary>Provides the Java classes of the phone from which identifiers are read.</summary>
internal static class JavaInterop
{
    public static JavaObject CurrentActivity => GetClass("com.nexo.player.NexoPlayer").GetStatic<JavaObject>("currentActivity")!;

    public static JavaClass GetClass(string name) => PlatformServices.Java.GetClass(name);
}
