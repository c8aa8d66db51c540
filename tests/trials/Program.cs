using System.Globalization;
using Trials;

// Usage: dotnet run --project tests/trials -- [KILLS] [analytics] [embedded]
if (args is ["game", var kind, var folder, var server, var seed, var talks])
{
    Action<string, string, int, bool> play = kind == "tracking" ? TalkativeGame.Play : ReportingGame.Play;
    play(folder, server, int.Parse(seed, CultureInfo.InvariantCulture), bool.Parse(talks));
    return 0;
}

using KillTrial trial = args.Contains("analytics") ? new AnalyticsTrial(args.Contains("embedded")) : new TrackingTrial(args.Contains("embedded"));
return trial.Run(args is [var kills, ..] ? int.Parse(kills, CultureInfo.InvariantCulture) : 300) ? 0 : 1;
