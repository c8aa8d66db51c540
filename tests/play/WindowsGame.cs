using System.Diagnostics;
using Benchmarks;

namespace Play;

/// <summary>Plays the Windows version under Wine: a new player accepts the terms, sees the farm and closes the window.</summary>
internal static class WindowsGame
{
    /// <summary>How long to wait for the start. Wine first creates a new Windows environment, and the program must be compiled.</summary>
    private static readonly TimeSpan StartTimeout = TimeSpan.FromMinutes(2);

    /// <summary>Whether the program to play is one for Windows.</summary>
    public static bool IsSelected => GameProcess.ProgramFile.EndsWith(".exe", StringComparison.Ordinal);

    public static bool TryPlay(string screen, string screenshotFolder)
    {
        for (var attempt = 1; ; attempt++)
        {
            var folder = Directory.CreateTempSubdirectory("orchado-wine-").FullName;
            var dataFolder = Path.Combine(folder, "farm");
            try
            {
                QuietConsole.Run(_ => Play(screen, folder, dataFolder, screenshotFolder));
                Console.WriteLine("ok      The Windows version can be played under Wine");
                return true;
            }
            catch (Exception e) when (attempt == 1 && !Directory.Exists(dataFolder))
            {
                // The program creates this folder first, so it had not started yet.
                Console.WriteLine($"Wine ended before the program started. Trying again: {e.Message}");
            }
            catch (Exception e)
            {
                Console.WriteLine($"FAILED  The Windows version can be played under Wine: {e.Message}");
                return false;
            }
            finally
            {
                StopWine(folder);
            }
        }
    }

    private static void Play(string screen, string folder, string dataFolder, string screenshotFolder)
    {
        var windowsDataFolder = "Z:" + dataFolder.Replace('/', '\\');
        using var game = new GameProcess(
            screen, dataFolder, CreateWineCommand(folder, "wine", GameProcess.ProgramFile, "--data", windowsDataFolder));
        WaitFor("The dialog TOSDialog is open.");
        Thread.Sleep(1000);
        game.TakeScreenshot().Save(Path.Combine(screenshotFolder, "windows-terms.png"));
        game.Click(NewPlayer.AcceptButton.X, NewPlayer.AcceptButton.Y);
        WaitFor("The farm can be played.");
        game.TakeScreenshot().Save(Path.Combine(screenshotFolder, "windows-farm.png"));
        game.Close();
        var exitCode = game.WaitForExit();
        if (exitCode != 0)
        {
            throw new InvalidOperationException($"the exit code is {exitCode}: {game.Output}");
        }

        void WaitFor(string sentence)
        {
            game.WaitFor(sentence, () => game.HasExited || game.Output.Contains(sentence, StringComparison.Ordinal), StartTimeout);
            if (game.HasExited)
            {
                throw new InvalidOperationException($"the program ended early with exit code {game.WaitForExit()}: {game.Output}");
            }
        }
    }

    private static ProcessStartInfo CreateWineCommand(string folder, string program, params string[] arguments) => new(program, arguments)
    {
        Environment =
        {
            ["WINEPREFIX"] = Path.Combine(folder, "system"),
            ["WINEDEBUG"] = "-all",
            ["WINEDLLOVERRIDES"] = "mshtml=",
            ["LIBGL_ALWAYS_SOFTWARE"] = "1",

            // Under Wine, .NET programs crash if this memory protection (W^X) is enabled.
            ["DOTNET_EnableWriteXorExecute"] = "0",
        },
    };

    /// <summary>
    /// Stops Wine, which continues to run after the last program and would write to the folder while it is being deleted.
    /// </summary>
    private static void StopWine(string folder)
    {
        foreach (var option in (string[])["-k", "-w"])
        {
            using var server = Process.Start(CreateWineCommand(folder, "wineserver", option));
            server!.WaitForExit(TimeSpan.FromSeconds(20));
        }

        Directory.Delete(folder, recursive: true);
    }
}
