using System.Globalization;
using Trials;

// dotnet run --project tests/trials -- [KILLS] [embedded]
if (args is ["game", var folder, var server, var seed, var talks])
{
    TalkativeGame.Play(folder, server, int.Parse(seed, CultureInfo.InvariantCulture), bool.Parse(talks));
    return 0;
}

using var trial = new TrackingTrial(isEmbedded: args.Contains("embedded"));
return trial.Run(args is [var kills, ..] ? int.Parse(kills, CultureInfo.InvariantCulture) : 300) ? 0 : 1;
