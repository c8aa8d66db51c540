using System.Diagnostics;

namespace Benchmarks;

/// <summary>From process start to the first picture in the window, beside a program that only opens one.</summary>
internal sealed class StartTopic : Topic
{
    private const int Runs = 9;
    private const double MostTimesEmpty = 2;

    public override string Name => "start of the program";

    public override void Run(Table table)
    {
        var folder = Directory.CreateTempSubdirectory("orchado-start-").FullName;
        var empty = new List<double>();
        var game = new List<double>();
        try
        {
            // In turns, so that a busy moment of the machine meets both.
            for (var i = 0; i < Runs; i++)
            {
                empty.Add(TimeToPicture("EmptyWindow"));
                game.Add(TimeToPicture("Orchado", "--data", folder));
            }
        }
        catch (InvalidOperationException e)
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
    }

    private static double TimeToPicture(string program, params string[] arguments)
    {
        var start = Stopwatch.GetTimestamp();
        using var process = Process.Start(new ProcessStartInfo(PathOf(program), arguments)
        {
            RedirectStandardOutput = true,
            RedirectStandardError = true,
            RedirectStandardInput = true,
        })!;
        try
        {
            while (process.StandardOutput.ReadLine() is { } line)
            {
                if (line.Contains("first picture", StringComparison.Ordinal))
                {
                    return Stopwatch.GetElapsedTime(start).TotalMilliseconds;
                }
            }

            throw new InvalidOperationException($"{program} showed no picture. {process.StandardError.ReadToEnd().Trim()}");
        }
        finally
        {
            process.Kill();
            process.WaitForExit();
        }
    }

    /// <summary>The programs are built side by side, each in a folder of its name.</summary>
    private static string PathOf(string program)
    {
        var build = new DirectoryInfo(AppContext.BaseDirectory);
        var file = OperatingSystem.IsWindows() ? $"{program}.exe" : program;
        return Path.Combine(build.Parent!.Parent!.FullName, program, build.Name, file);
    }

    private static double Middle(List<double> times) => times.Order().ElementAt(times.Count / 2);
}
