/*
 * Plays one of two roles, chosen by the arguments: exactly six that start with "game" run a single
 * game process, and anything else runs a kill trial, whose result becomes exit code 0 or 1.
 */
using System.Globalization;
using Trials;

// Usage: dotnet run --project tests/trials -- [KILLS] [analytics] [embedded]
if (args is ["game", var kind, var folder, var server, var seed, var logsEvents])
{
    Action<string, string, int, bool> runGame = kind == "tracking" ? TrackingGame.Run : AnalyticsGame.Run;
    runGame(folder, server, int.Parse(seed, CultureInfo.InvariantCulture), bool.Parse(logsEvents));
    return 0;
}

const int DefaultKillCount = 300;
var isEmbedded = args.Contains("embedded");
using KillTrial trial = args.Contains("analytics") ? new AnalyticsTrial(isEmbedded) : new TrackingTrial(isEmbedded);
// The first argument, if present, must be the number, so flags can only follow a count.
var killCount = args is [var killCountText, ..] ? int.Parse(killCountText, CultureInfo.InvariantCulture) : DefaultKillCount;
return trial.Run(killCount) ? 0 : 1;
