/*
 * Runs sway inside an X11 screen, with one temporary folder for its settings and sockets. The
 * constructor waits for sway's first line of output, because the other methods look up the sockets
 * that sway creates in that folder. Dispose ends sway before it deletes the folder.
 */
using System.Diagnostics;

namespace Play;

/// <summary>A Wayland desktop in a window of the virtual screen. It shows workspace 1 at first.</summary>
internal sealed class WaylandDesktop : IDisposable
{
    private readonly DirectoryInfo _folder = Directory.CreateTempSubdirectory("orchado-wayland-");
    private readonly string _screen;
    private readonly Process _process;

    public WaylandDesktop(string screen)
    {
        _screen = screen;
        var settings = Path.Combine(_folder.FullName, "settings");
        // Sway runs this when it starts, which prints the line that the constructor waits for.
        File.WriteAllText(settings, "exec echo ready");
        string[] command =
        [
            "env", $"XDG_RUNTIME_DIR={_folder.FullName}", "WLR_BACKENDS=x11", "WLR_RENDERER=pixman", "sway", "-c", settings,
        ];
        if (Environment.IsPrivilegedProcess)
        {
            // sway refuses to run as root.
            CommandLineTool.Run(screen, "chown", "-R", "nobody", _folder.FullName);
            // setpriv and env each replace themselves with the next program, so killing _process
            // ends sway itself.
            command = ["setpriv", "--reuid=nobody", "--regid=nogroup", "--clear-groups", .. command];
        }

        _process = CommandLineTool.Start(screen, command[0], command[1..]);
        _process.StandardOutput.ReadLine();
    }

    /// <summary>Starts the program on this desktop.</summary>
    public GameProcess Start(string folder)
    {
        // Without DISPLAY, the program cannot open on the X11 screen instead.
        var start = new ProcessStartInfo("env", ["-u", "DISPLAY", $"WAYLAND_DISPLAY={FindSocket("wayland-?")}", GameProcess.ProgramFile]);
        return new GameProcess(_screen, folder, start);
    }

    public void SwitchWorkspace(int number) =>
        CommandLineTool.Run(_screen, "swaymsg", "-s", FindSocket("sway-ipc*"), $"workspace {number}");

    public void Dispose()
    {
        _process.Kill();
        _process.WaitForExit();
        _process.Dispose();
        _folder.Delete(recursive: true);
    }

    /// <summary>
    /// Throws unless exactly one file matches: "wayland-?" finds wayland-1 but not wayland-1.lock.
    /// </summary>
    private string FindSocket(string pattern) => _folder.GetFiles(pattern).Single().FullName;
}
