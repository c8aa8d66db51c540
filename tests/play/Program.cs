using Benchmarks;
using Play;

// Plays the real program on a virtual screen. Arguments: a folder for the screenshots (optional), and a part of the names of the steps to
// play.
var screenshotFolder = args.ElementAtOrDefault(0) ?? Path.Combine(Path.GetTempPath(), "orchado-pictures");
var pictures = Directory.CreateDirectory(screenshotFolder).FullName;
var nameFilter = args.ElementAtOrDefault(1) ?? "";
var passed = 0;
var failed = 0;
using var screen = new VirtualScreen();
if (WindowsGame.IsSelected)
{
    return WindowsGame.TryPlay(screen.DisplayName, pictures) ? 0 : 1;
}

foreach (var (name, play) in Steps.All.Where(step => step.Name.Contains(nameFilter, StringComparison.OrdinalIgnoreCase)))
{
    // The machine may be too busy for the timing of a step, so a failed step is repeated once and marked in the output.
    if (Succeeds(name, play, remark: "") || Succeeds(name, play, remark: ", at the second try"))
    {
        passed++;
    }
    else
    {
        failed++;
    }
}

Console.WriteLine($"Screenshots: {pictures}");
Console.WriteLine($"{passed} passed, {failed} failed");
return failed == 0 && passed > 0 ? 0 : 1;

bool Succeeds(string name, Action<Steps> play, string remark)
{
    var folder = Directory.CreateTempSubdirectory("orchado-play-");
    try
    {
        QuietConsole.Run(_ => NewPlayer.AcceptTerms(folder.FullName));
        QuietConsole.Run(_ => play(new Steps(screen.DisplayName, folder.FullName, pictures)));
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
