using Outside;
using Outside.Phone;

namespace Vrelworks.Framework.Services.Compliance;

/// <summary>What the providers of identifiers call on the phone.</summary>
internal static class PhoneCalls
{
    public static JavaObject Activity => Class("com.nexo.player.NexoPlayer").GetStatic<JavaObject>("currentActivity")!;

    public static JavaClass Class(string name) => PlatformServices.Java.Bind(name);
}
