using System.Runtime.InteropServices;

namespace Orchado;

/// <summary>Says in plain words which system library is missing and which package brings it.</summary>
internal static class SystemLibraries
{
    private static readonly Library[] ForPictures =
    [
        new("libfontconfig.so.1", "libfontconfig1", "fontconfig"),
        new("libfreetype.so.6", "libfreetype6", "freetype"),
        new("libstdc++.so.6", "libstdc++6", "libstdc++"),
    ];

    private static readonly Library Egl = new("libEGL.so.1", "libegl1", "libglvnd-egl");

    private static readonly Library[] ForX11 = [new("libX11.so.6", "libx11-6", "libX11"), new("libXext.so.6", "libxext6", "libXext")];

    private static readonly Library[] ForWayland =
    [
        new("libwayland-client.so.0", "libwayland-client0", "libwayland-client"),
        new("libwayland-cursor.so.0", "libwayland-cursor0", "libwayland-cursor"),
        new("libwayland-egl.so.1", "libwayland-egl1", "libwayland-egl"),
        new("libxkbcommon.so.0", "libxkbcommon0", "libxkbcommon"),
        Egl,
    ];

    private static readonly Library[] ForGraphicsCard = [new("libGL.so.1", "libgl1", "libglvnd-glx"), Egl];

    private static readonly Library ForFrame = new("libdecor with a plug-in", "libdecor-0-0 libdecor-0-plugin-1-cairo", "libdecor");

    /// <summary>Ends the start with a sentence when letters and pictures could not be drawn. Any thread.</summary>
    public static void DemandForPictures()
    {
        if (OperatingSystem.IsLinux() && ForPictures.Where(IsMissing).ToArray() is { Length: > 0 } missing)
        {
            throw new PlainException($"Orchado cannot draw its pictures: {Advice(missing)}");
        }
    }

    /// <summary>What to tell the player when no window can be opened.</summary>
    public static PlainException NoWindow(string? reason)
    {
        if (!OperatingSystem.IsLinux())
        {
            return new PlainException($"Orchado cannot open a window: {reason}");
        }

        var (hasX11, hasWayland) = (IsSet("DISPLAY"), IsSet("WAYLAND_DISPLAY"));
        if (!hasX11 && !hasWayland)
        {
            return new PlainException("Orchado needs a screen: start it on a desktop. (Neither DISPLAY nor WAYLAND_DISPLAY is set.)");
        }

        Library[] missing = [.. (hasWayland ? ForWayland : ForX11).Where(IsMissing)];
        return new PlainException(missing.Length > 0
            ? $"Orchado cannot open a window: {Advice(missing)}"
            : $"Orchado cannot open a window on this screen: {reason}");
    }

    /// <summary>Advice for a machine on which the processor has to paint, or none when nothing is missing.</summary>
    public static string? ForFasterPictures() =>
        OperatingSystem.IsLinux() && ForGraphicsCard.Where(IsMissing).ToArray() is { Length: > 0 } missing ? Advice(missing) : null;

    /// <summary>Advice for an open window that has no frame under Wayland, or none. Only GNOME leaves the frame to the program.</summary>
    public static string? ForWindowFrame() =>
        Environment.GetEnvironmentVariable("XDG_CURRENT_DESKTOP")?.Split(':').Contains("GNOME") == true && !IsFrameDrawn() ? Advice([ForFrame]) : null;

    /// <summary>What draws it was loaded with the window, from a folder that each system has elsewhere.</summary>
    private static bool IsFrameDrawn() => File.ReadLines("/proc/self/maps").Any(line => line.Contains("/libdecor/", StringComparison.Ordinal));

    private static string Advice(Library[] missing)
    {
        var files = string.Join(" and ", missing.Select(library => library.File));
        var debian = string.Join(' ', missing.Select(library => library.Debian));
        var fedora = string.Join(' ', missing.Select(library => library.Fedora));
        return $"{files} {(missing.Length == 1 ? "is" : "are")} missing on this system. Debian and Ubuntu: sudo apt install {debian}. Fedora: sudo dnf install {fedora}.";
    }

    private static bool IsMissing(Library library)
    {
        if (!NativeLibrary.TryLoad(library.File, out var handle))
        {
            return true;
        }

        NativeLibrary.Free(handle);
        return false;
    }

    private static bool IsSet(string variable) => !string.IsNullOrEmpty(Environment.GetEnvironmentVariable(variable));

    private sealed record Library(string File, string Debian, string Fedora);
}
