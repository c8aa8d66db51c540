using Outside;
using Outside.Phone;

namespace Vrelworks.Framework.Services.Analytics;

/// <summary>Java's ways to a class and to an object's type, for games that call the attribution provider's own classes. This one does not.</summary>
public static class AppsFlyerAndroidJavaExtensions
{
    public static JavaObject ClassForName(string className) =>
        PlatformServices.Java.GetClass("java.lang.Class").CallStatic<JavaObject>("forName", className)!;

    /// <summary>The object as one of that class; fails where it is none.</summary>
    public static JavaObject? Cast(JavaObject? source, string destClass) => ClassForName(destClass).Call<JavaObject>("cast", source);
}
