using System.Runtime.InteropServices;

namespace Orchado;

/// <summary>Finds missing system libraries on Linux and names the packages that contain them.</summary>
internal static class SystemLibraryChecker
{
    private static readonly Library[] ImageLibraries =
    [
        new("libfontconfig.so.1", "libfontconfig1", "fontconfig"),
        new("libfreetype.so.6", "libfreetype6", "freetype"),
        new("libstdc++.so.6", "libstdc++6", "libstdc++"),
    ];

    private static readonly Library EglLibrary = new("libEGL.so.1", "libegl1", "libglvnd-egl");

    private static readonly Library[] X11Libraries = [new("libX11.so.6", "libx11-6", "libX11"), new("libXext.so.6", "libxext6", "libXext")];

    private static readonly Library[] WaylandLibraries =
    [
        new("libwayland-client.so.0", "libwayland-client0", "libwayland-client"),
        new("libwayland-cursor.so.0", "libwayland-cursor0", "libwayland-cursor"),
        new("libwayland-egl.so.1", "libwayland-egl1", "libwayland-egl"),
        new("libxkbcommon.so.0", "libxkbcommon0", "libxkbcommon"),
        EglLibrary,
    ];

    private static readonly Library[] GraphicsCardLibraries = [new("libGL.so.1", "libgl1", "libglvnd-glx"), EglLibrary];

    private static readonly Library WindowFrameLibrary = new("libdecor with a plug-in", "libdecor-0-0 libdecor-0-plugin-1-cairo", "libdecor");

    /// <summary>
    /// Throws a <see cref="UserFacingException"/> if a library for drawing text and images is missing. Can be called from any thread.
    /// </summary>
    public static void VerifyImageLibraries()
    {
        if (!OperatingSystem.IsLinux())
        {
            return;
        }

        var missingLibraries = FindMissing(ImageLibraries);
        if (missingLibraries.Length > 0)
        {
            throw new UserFacingException($"Orchado cannot draw text and images: {GetInstallAdvice(missingLibraries)}");
        }
    }

    /// <summary>Creates the exception for a window that cannot be opened. Its message names the likely cause.</summary>
    public static UserFacingException CreateWindowException(string? reason)
    {
        if (!OperatingSystem.IsLinux())
        {
            return new UserFacingException($"Orchado cannot open a window: {reason}");
        }

        var hasX11 = HasEnvironmentVariable("DISPLAY");
        var hasWayland = HasEnvironmentVariable("WAYLAND_DISPLAY");
        if (!hasX11 && !hasWayland)
        {
            return new UserFacingException("Orchado needs a screen. Start it on a desktop. (Neither DISPLAY nor WAYLAND_DISPLAY is set.)");
        }

        var missingLibraries = FindMissing(hasWayland ? WaylandLibraries : X11Libraries);
        return new UserFacingException(missingLibraries.Length > 0
            ? $"Orchado cannot open a window: {GetInstallAdvice(missingLibraries)}"
            : $"Orchado cannot open a window on this screen: {reason}");
    }

    /// <summary>
    /// Returns advice for players whose game runs without the graphics card: which missing libraries to install, or null if none are
    /// missing.
    /// </summary>
    public static string? GetGraphicsCardAdvice()
    {
        if (!OperatingSystem.IsLinux())
        {
            return null;
        }

        var missingLibraries = FindMissing(GraphicsCardLibraries);
        return missingLibraries.Length > 0 ? GetInstallAdvice(missingLibraries) : null;
    }

    /// <summary>
    /// Returns advice for the player on how to get a window frame under Wayland, or null if the window has one. Only GNOME expects programs
    /// to draw their own frame.
    /// </summary>
    public static string? GetWindowFrameAdvice()
    {
        var desktops = Environment.GetEnvironmentVariable("XDG_CURRENT_DESKTOP") ?? "";
        var isGnome = desktops.Split(':').Contains("GNOME");
        return isGnome && !HasFramePlugin() ? GetInstallAdvice([WindowFrameLibrary]) : null;
    }

    /// <summary>Returns whether a libdecor plug-in, which draws the window frame, was loaded with the window.</summary>
    /// <remarks>The loaded libraries are searched, because the folder of the plug-in differs between systems.</remarks>
    private static bool HasFramePlugin() => File.ReadLines("/proc/self/maps").Any(line => line.Contains("/libdecor/", StringComparison.Ordinal));

    private static string GetInstallAdvice(Library[] missingLibraries)
    {
        var fileNames = string.Join(" and ", missingLibraries.Select(library => library.FileName));
        var debianPackages = string.Join(' ', missingLibraries.Select(library => library.DebianPackage));
        var fedoraPackages = string.Join(' ', missingLibraries.Select(library => library.FedoraPackage));
        var verb = missingLibraries.Length == 1 ? "is" : "are";
        return $"{fileNames} {verb} missing on this system. "
            + $"Debian and Ubuntu: sudo apt install {debianPackages}. Fedora: sudo dnf install {fedoraPackages}.";
    }

    private static Library[] FindMissing(Library[] libraries) => Array.FindAll(libraries, IsMissing);

    private static bool IsMissing(Library library)
    {
        if (!NativeLibrary.TryLoad(library.FileName, out var handle))
        {
            return true;
        }

        NativeLibrary.Free(handle);
        return false;
    }

    private static bool HasEnvironmentVariable(string name) => !string.IsNullOrEmpty(Environment.GetEnvironmentVariable(name));

    private sealed record Library(string FileName, string DebianPackage, string FedoraPackage);
}
