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
    private const int Runs = 9;
    private const double MostTimesEmpty = 2;
    private const double MostTimesEmptyToFarm = 4;
    private const double MostTimesEmptyInServices = 0.2;
    private const string FirstPicture = "first picture";
    private readonly List<string> _said = [];

    public override string Name => "start of the program";

    public override void Run(Table table)
    {
        var folder = Directory.CreateTempSubdirectory("orchado-start-").FullName;
        var empty = new List<double>();
        var game = new List<double>();
        var farm = new List<double>();
        try
        {
            // A returning player has accepted the terms and played for a while.
            Quietly.Run(_ => NewPlayer.AcceptTerms(folder));
            Play(folder);
            var remembered = Directory.GetFiles(folder, "start.*").ToDictionary(static file => file, File.ReadAllBytes);

            var (width, height, _) = OpeningShape(folder);

            // The programs run alternately, so that other load on the machine affects both.
            for (var i = 0; i < Runs; i++)
            {
                empty.Add(TimesTo([FirstPicture], "EmptyWindow", $"{width}", $"{height}")[0]);
                foreach (var (file, bytes) in remembered)
                {
                    File.WriteAllBytes(file, bytes);
                }

                var timed = TimesTo([FirstPicture, "can be played"], "Orchado", "--data", folder);
                game.Add(timed[0]);
                farm.Add(timed[1]);
            }
        }
        catch (Exception e) when (e is InvalidOperationException or UserFacingException)
        {
            Console.WriteLine($"  not measured: {e.Message}");
            return;
        }
        finally
        {
            Directory.Delete(folder, true);
        }

        table.Row("an empty window", Middle(empty), 0);
        table.Row("the first picture of the game", Middle(game), 0, Math.Round(Middle(empty) * MostTimesEmpty));
        table.Row("the farm can be played", Middle(farm), 0, Math.Round(Middle(empty) * MostTimesEmptyToFarm));
        var services = _said.Select(static line => ServicesTime().Match(line)).Where(static time => time.Success);
        table.Row("in it, the publisher's services", Middle([.. services.Select(static time => double.Parse(time.Groups[1].Value, CultureInfo.InvariantCulture))]), 0, Math.Round(Middle(empty) * MostTimesEmptyInServices));
    }

    /// <summary>Returns the size of the game's window when it opens.</summary>
    private static WindowShape OpeningShape(string folder)
    {
        using var video = new VideoSystem();
        return video.GetInitialShape(folder);
    }

    [GeneratedRegex("services are ready after ([0-9.]+) ms")]
    private static partial Regex ServicesTime();

    /// <summary>Runs the game until it has stored the files that speed up its next start.</summary>
    private static void Play(string folder)
    {
        using var process = Start("Orchado", "--data", folder);
        process.BeginOutputReadLine();
        for (var left = 300; left > 0 && !File.Exists(Path.Combine(folder, "start.code.seal")); left--)
        {
            Thread.Sleep(100);
        }

        process.Kill();
        process.WaitForExit();
    }

    /// <summary>Runs a program until it has printed the given texts in this order, and returns the time of each in milliseconds.</summary>
    private double[] TimesTo(string[] signs, string program, params string[] arguments)
    {
        var (start, times) = (Stopwatch.GetTimestamp(), new List<double>());
        using var process = Start(program, arguments);
        try
        {
            while (times.Count < signs.Length && process.StandardOutput.ReadLine() is { } line)
            {
                _said.Add(line);
                if (line.Contains(signs[times.Count], StringComparison.Ordinal))
                {
                    times.Add(Stopwatch.GetElapsedTime(start).TotalMilliseconds);
                }
            }

            return times.Count == signs.Length ? [.. times] : throw new InvalidOperationException(
                $"{program} never said '{signs[times.Count]}'. {process.StandardError.ReadToEnd().Trim()}");
        }
        finally
        {
            process.Kill();
            process.WaitForExit();
        }
    }

    private static Process Start(string program, params string[] arguments) => Process.Start(new ProcessStartInfo(PathOf(program), arguments)
    {
        RedirectStandardOutput = true,
        RedirectStandardError = true,
        RedirectStandardInput = true,
    })!;

    /// <summary>Returns the path of a built program. Each program has its own folder, next to that of the benchmarks.</summary>
    private static string PathOf(string program)
    {
        var build = new DirectoryInfo(AppContext.BaseDirectory);
        var file = OperatingSystem.IsWindows() ? $"{program}.exe" : program;
        return Path.Combine(build.Parent!.Parent!.FullName, program, build.Name, file);
    }

    private static double Middle(List<double> times) => times.Order().ElementAt(times.Count / 2);
}
