using System.Globalization;
using Microsoft.Win32;
using Nexo;

namespace Orchado;

/// <summary>Reads the properties of the processor from the registry (on Windows) or from /proc/cpuinfo (on Linux).</summary>
internal static class ProcessorInfo
{
    private const string RegistryKey = @"HKEY_LOCAL_MACHINE\HARDWARE\DESCRIPTION\System\CentralProcessor\0";
    private const string CpuInfoFile = "/proc/cpuinfo";
    private const string MaxFrequencyFile = "/sys/devices/system/cpu/cpu0/cpufreq/cpuinfo_max_freq";

    public static Processor Read()
    {
        var processorName = "Unknown";
        var megahertz = 0;
        try
        {
            if (OperatingSystem.IsWindows())
            {
                processorName = (Registry.GetValue(RegistryKey, "ProcessorNameString", null) as string)?.Trim() ?? processorName;
                megahertz = Registry.GetValue(RegistryKey, "~MHz", null) as int? ?? 0;
            }
            else if (File.Exists(CpuInfoFile))
            {
                processorName = ReadCpuInfo("model name") ?? processorName;
                megahertz = ReadLinuxMegahertz();
            }
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException or FormatException or System.Security.SecurityException)
        {
            EngineConsole.LogWarning($"The processor information could not be read: {e.Message}");
        }

        return new Processor(processorName, megahertz, Environment.ProcessorCount);
    }

    private static int ReadLinuxMegahertz()
    {
        if (File.Exists(MaxFrequencyFile))
        {
            var kilohertz = int.Parse(File.ReadAllText(MaxFrequencyFile), CultureInfo.InvariantCulture);
            return kilohertz / 1000;
        }

        return (int)double.Parse(ReadCpuInfo("cpu MHz") ?? "0", CultureInfo.InvariantCulture);
    }

    /// <summary>
    /// Returns the first value with the given name in /proc/cpuinfo, such as "A Processor" for "model name : A Processor". Returns null if
    /// there is none.
    /// </summary>
    private static string? ReadCpuInfo(string name) =>
        File.ReadLines(CpuInfoFile).FirstOrDefault(line => line.StartsWith(name, StringComparison.Ordinal))?.Split(':', 2)[1].Trim();
}
