/*
 * Reads the processor's name and clock rate from the Windows registry or from Linux system files,
 * and takes the number of processors from .NET. DesktopMachine calls it through a Lazy, so the
 * files are read on first use and the result is kept.
 */
using System.Globalization;
using Microsoft.Win32;
using Nexo;

namespace Orchado;

/// <summary>Finds out what the processor is, where the system tells it in a file or its registry.</summary>
internal static class ProcessorFacts
{
    private const string Key = @"HKEY_LOCAL_MACHINE\HARDWARE\DESCRIPTION\System\CentralProcessor\0";
    private const string LinuxFile = "/proc/cpuinfo";
    private const string LinuxBeat = "/sys/devices/system/cpu/cpu0/cpufreq/cpuinfo_max_freq";

    public static Processor Read()
    {
        // These defaults remain where nothing is found. If reading the clock rate fails after the
        // name was read, the name is kept and the rate stays 0.
        var (name, megahertz) = ("Unknown", 0);
        try
        {
            if (OperatingSystem.IsWindows())
            {
                name = (Registry.GetValue(Key, "ProcessorNameString", null) as string)?.Trim() ?? name;
                megahertz = Registry.GetValue(Key, "~MHz", null) as int? ?? 0;
            }
            else if (File.Exists(LinuxFile))
            {
                name = LinuxValue("model name") ?? name;
                // The frequency file holds kilohertz, so 3600000 gives 3600. Without it, the rate
                // comes from /proc/cpuinfo, where a fraction is cut off: 2400.75 gives 2400.
                megahertz = File.Exists(LinuxBeat)
                    ? int.Parse(File.ReadAllText(LinuxBeat), CultureInfo.InvariantCulture) / 1000
                    : (int)double.Parse(LinuxValue("cpu MHz") ?? "0", CultureInfo.InvariantCulture);
            }
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException or FormatException or System.Security.SecurityException)
        {
            EngineConsole.LogWarning($"The system does not say what the processor is: {e.Message}");
        }

        return new Processor(name, megahertz, Environment.ProcessorCount);
    }

    /// <summary>The first line of that name, as in "model name : A Processor".</summary>
    private static string? LinuxValue(string name) =>
        File.ReadLines(LinuxFile).FirstOrDefault(line => line.StartsWith(name, StringComparison.Ordinal))?.Split(':', 2)[1].Trim();
}
