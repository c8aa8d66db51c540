using System.Diagnostics;

namespace Play;

/// <summary>A screen in memory with a window manager, as on any desktop.</summary>
internal sealed class VirtualScreen : IDisposable
{
    public const int Width = 1400;
    public const int Height = 1100;

    private readonly Process _server;
    private readonly Process _manager;

    /// <param name="options">What is unusual about it.</param>
    public VirtualScreen(params string[] options)
    {
        _server = Tool.Start("", "Xvfb", ["-displayfd", "1", "-screen", "0", $"{Width}x{Height}x24", "-nolisten", "tcp", .. options]);
        Name = $":{_server.StandardOutput.ReadLine()}";

        // A window that is made while its manager starts may never be shown.
        _manager = Tool.Start(Name, "openbox", "--startup", "echo ready");
        _manager.StandardOutput.ReadLine();
    }

    /// <summary>What programs find in DISPLAY.</summary>
    public string Name { get; }

    public void Dispose()
    {
        foreach (var process in (Process[])[_manager, _server])
        {
            process.Kill();
            process.WaitForExit();
            process.Dispose();
        }
    }
}
