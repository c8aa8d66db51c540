using Outside;
using Outside.Phone;

namespace Vrelworks.Framework.Services.Compliance;

/// <summary>Provides access to the phone's Java classes, from which device identifiers are read.</summary>
internal static class JavaInterop
{
    public static JavaObject CurrentActivity => GetClass("com.nexo.player.NexoPlayer").GetStatic<JavaObject>("currentActivity")!;

    public static JavaClass GetClass(string name) => PlatformServices.Java.GetClass(name);
}
