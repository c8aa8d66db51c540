using Benchmarks;
using Play;

// Plays the real program on a virtual screen. Arguments (both optional): a folder for the screenshots, and a text that the names of the
// played steps must contain.
var requestedFolder = args.ElementAtOrDefault(0) ?? Path.Combine(Path.GetTempPath(), "orchado-pictures");
var screenshotFolder = Directory.CreateDirectory(requestedFolder).FullName;
var nameFilter = args.ElementAtOrDefault(1) ?? "";
var passedCount = 0;
var failedCount = 0;
using var screen = new VirtualScreen();
if (WindowsGame.IsSelected)
{
    return WindowsGame.TryPlay(screen.DisplayName, screenshotFolder) ? 0 : 1;
}

foreach (var (name, play) in Steps.All.Where(step => step.Name.Contains(nameFilter, StringComparison.OrdinalIgnoreCase)))
{
    // The machine may be too busy for the timing of a step, so a failed step is repeated once and marked in the output.
    if (Succeeds(name, play, remark: "") || Succeeds(name, play, remark: ", at the second try"))
    {
        passedCount++;
    }
    else
    {
        failedCount++;
    }
}

Console.WriteLine($"Screenshots: {screenshotFolder}");
Console.WriteLine($"{passedCount} passed, {failedCount} failed");
return failedCount == 0 && passedCount > 0 ? 0 : 1;

bool Succeeds(string name, Action<Steps> play, string remark)
{
    var folder = Directory.CreateTempSubdirectory("orchado-play-");
    try
    {
        QuietConsole.Run(_ => NewPlayer.AcceptTerms(folder.FullName));
        QuietConsole.Run(_ => play(new Steps(screen.DisplayName, folder.FullName, screenshotFolder)));
        Console.WriteLine($"ok      {name}{remark}");
        return true;
    }
    catch (Exception e)
    {
        Console.WriteLine($"FAILED  {name}{remark}: {e.Message}");
        return false;
    }
    finally
    {
        folder.Delete(recursive: true);
    }
}
