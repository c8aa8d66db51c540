using Play;

// Plays the real program on a virtual screen. Arguments: a folder for the pictures taken on the way (else a new one), and a word of the steps to play.
var pictures = Directory.CreateDirectory(args.ElementAtOrDefault(0) ?? Path.Combine(Path.GetTempPath(), "orchado-pictures")).FullName;
var wanted = args.ElementAtOrDefault(1) ?? "";
var (passed, failed) = (0, 0);
using var screen = new VirtualScreen();
foreach (var (name, play) in Steps.All.Where(step => step.Name.Contains(wanted, StringComparison.OrdinalIgnoreCase)))
{
    var folder = Directory.CreateTempSubdirectory("orchado-play-");
    try
    {
        play(new Steps(screen.Name, folder.FullName, pictures));
        passed++;
        Console.WriteLine($"ok      {name}");
    }
    catch (Exception e)
    {
        failed++;
        Console.WriteLine($"FAILED  {name}: {e.Message}");
    }

    folder.Delete(true);
}

Console.WriteLine($"Pictures: {pictures}");
Console.WriteLine($"{passed} passed, {failed} failed");
return failed == 0 && passed > 0 ? 0 : 1;
