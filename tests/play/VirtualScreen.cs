using System.Diagnostics;

namespace Play;

/// <summary>A virtual X11 screen with a window manager.</summary>
internal sealed class VirtualScreen : IDisposable
{
    public const int Width = 1400;
    public const int Height = 1100;

    private readonly Process _server;
    private readonly Process _windowManager;

    /// <param name="options">Additional arguments for the X server.</param>
    public VirtualScreen(params string[] options)
    {
        _server = CommandLineTool.Start(
            "", "Xvfb", ["-displayfd", "1", "-screen", "0", $"{Width}x{Height}x24", "-nolisten", "tcp", .. options]);
        DisplayName = $":{_server.StandardOutput.ReadLine()}";

        // A window that opens while the window manager is starting may never be shown, so wait until the manager is ready.
        _windowManager = CommandLineTool.Start(DisplayName, "openbox", "--startup", "echo ready");
        _windowManager.StandardOutput.ReadLine();
    }

    /// <summary>The value for the environment variable DISPLAY.</summary>
    public string DisplayName { get; }

    /// <summary>Ends the X server while programs are still running, as when the player logs out.</summary>
    public void EndSession()
    {
        _server.Kill();
        _server.WaitForExit();
    }

    public void Dispose()
    {
        foreach (var process in (Process[])[_windowManager, _server])
        {
            process.Kill();
            process.WaitForExit();
            process.Dispose();
        }
    }
}
