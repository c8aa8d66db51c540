using System.Diagnostics;
using System.Globalization;
using System.Text.RegularExpressions;
using Orchado;
using Play;

namespace Benchmarks;

/// <summary>
/// Measures the time from starting the process to the first frame in the window and to the playable farm, and compares it with a program
/// that only opens a window.
/// </summary>
internal sealed partial class StartTopic : Topic
{
    private const int RunCount = 9;

    // The maximum times, relative to the time of the program that only opens a window.
    private const double MaxFactorForFirstFrame = 2;
    private const double MaxFactorForFarm = 4;
    private const double MaxFactorForServices = 0.2;
    private const string FirstFrameText = "first picture";
    private const string FarmIsReadyText = "can be played";
    private readonly List<string> _output = [];

    public override string Name => "start of the program";

    public override void Run(ResultTable table)
    {
        var folder = Directory.CreateTempSubdirectory("orchado-start-").FullName;
        var emptyWindowTimes = new List<double>();
        var firstFrameTimes = new List<double>();
        var farmTimes = new List<double>();
        try
        {
            // A returning player has accepted the terms and played for a while.
            QuietConsole.Run(_ => NewPlayer.AcceptTerms(folder));
            StartOnce(folder);
            var startFiles = Directory.GetFiles(folder, "start.*").ToDictionary(static file => file, File.ReadAllBytes);
            var (width, height, _) = GetInitialWindowSize(folder);

            // The programs run alternately, so that other load on the machine affects both.
            for (var i = 0; i < RunCount; i++)
            {
                emptyWindowTimes.Add(MeasureTimesUntil([FirstFrameText], "EmptyWindow", $"{width}", $"{height}")[0]);
                // Restore the startup profile, because the game deletes its checksum and is killed before it writes a new one.
                foreach (var (file, bytes) in startFiles)
                {
                    File.WriteAllBytes(file, bytes);
                }

                var times = MeasureTimesUntil([FirstFrameText, FarmIsReadyText], "Orchado", "--data", folder);
                firstFrameTimes.Add(times[0]);
                farmTimes.Add(times[1]);
            }
        }
        catch (Exception e) when (e is InvalidOperationException or UserFacingException)
        {
            Console.WriteLine($"  not measured: {e.Message}");
            return;
        }
        finally
        {
            Directory.Delete(folder, recursive: true);
        }

        var serviceTimes = _output.Select(static line => ServicesTimePattern().Match(line))
            .Where(static match => match.Success)
            .Select(static match => double.Parse(match.Groups[1].Value, CultureInfo.InvariantCulture));
        var emptyWindowTime = GetMedian(emptyWindowTimes);
        table.AddRow("an empty window", emptyWindowTime);
        table.AddRow(
            "the first frame of the game", GetMedian(firstFrameTimes), limit: Math.Round(emptyWindowTime * MaxFactorForFirstFrame));
        table.AddRow("the farm can be played", GetMedian(farmTimes), limit: Math.Round(emptyWindowTime * MaxFactorForFarm));
        table.AddRow(
            "of which the publisher's services", GetMedian([.. serviceTimes]), limit: Math.Round(emptyWindowTime * MaxFactorForServices));
    }

    /// <summary>Returns the size of the game's window when it opens.</summary>
    private static WindowSize GetInitialWindowSize(string folder)
    {
        using var video = new VideoSystem();
        return video.GetInitialSize(folder);
    }

    [GeneratedRegex("services are ready after ([0-9.]+) ms")]
    private static partial Regex ServicesTimePattern();

    /// <summary>Starts the game once and waits until it has written its startup profile, which makes later starts faster.</summary>
    private static void StartOnce(string folder)
    {
        const int TimeoutMilliseconds = 30_000;
        const int CheckInterval = 100;
        using var process = StartProgram("Orchado", "--data", folder);
        process.BeginOutputReadLine();
        var checksumFile = Path.Combine(folder, "start.code.seal");
        for (var elapsed = 0; elapsed < TimeoutMilliseconds && !File.Exists(checksumFile); elapsed += CheckInterval)
        {
            Thread.Sleep(CheckInterval);
        }

        process.Kill();
        process.WaitForExit();
    }

    /// <summary>Runs a program until it has printed the given texts in order, and returns the time of each in milliseconds.</summary>
    private double[] MeasureTimesUntil(string[] expectedTexts, string program, params string[] arguments)
    {
        var start = Stopwatch.GetTimestamp();
        var times = new List<double>();
        using var process = StartProgram(program, arguments);

        // If nobody read its errors, the program would stop as soon as the pipe is full.
        var errorReader = process.StandardError.ReadToEndAsync();
        try
        {
            while (times.Count < expectedTexts.Length)
            {
                var line = process.StandardOutput.ReadLine();
                if (line == null)
                {
                    var errors = errorReader.Result.Trim();
                    throw new InvalidOperationException($"{program} has ended before it printed '{expectedTexts[times.Count]}'. {errors}");
                }

                _output.Add(line);
                if (line.Contains(expectedTexts[times.Count], StringComparison.Ordinal))
                {
                    times.Add(Stopwatch.GetElapsedTime(start).TotalMilliseconds);
                }
            }

            return [.. times];
        }
        finally
        {
            process.Kill();
            process.WaitForExit();
        }
    }

    private static Process StartProgram(string program, params string[] arguments)
    {
        var startInfo = new ProcessStartInfo(GetProgramPath(program), arguments)
        {
            RedirectStandardOutput = true,
            RedirectStandardError = true,
            RedirectStandardInput = true,
        };
        return Process.Start(startInfo)!;
    }

    /// <summary>
    /// Returns the path of the executable of another program in this solution, which was built with the same configuration.
    /// </summary>
    private static string GetProgramPath(string program)
    {
        var ownFolder = new DirectoryInfo(AppContext.BaseDirectory);
        var allPrograms = ownFolder.Parent!.Parent!.FullName;
        var file = OperatingSystem.IsWindows() ? $"{program}.exe" : program;
        return Path.Combine(allPrograms, program, ownFolder.Name, file);
    }

    private static double GetMedian(List<double> times) => times.Order().ElementAt(times.Count / 2);
}
