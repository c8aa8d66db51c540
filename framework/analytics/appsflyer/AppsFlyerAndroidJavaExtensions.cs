using Outside;
using Outside.Phone;

namespace Vrelworks.Framework.Services.Analytics;

/// <summary>
/// Provides Java's <c>Class.forName</c> and <c>Class.cast</c> to games that call the attribution provider's Java classes directly. This
/// game does not use them.
/// </summary>
public static class AppsFlyerAndroidJavaExtensions
{
    public static JavaObject ClassForName(string className) =>
        PlatformServices.Java.GetClass("java.lang.Class").CallStatic<JavaObject>("forName", className)!;

    /// <summary>Casts an object to a Java class. Fails if the object is not an instance of that class.</summary>
    public static JavaObject? Cast(JavaObject? source, string destClass) => ClassForName(destClass).Call<JavaObject>("cast", source);
}
