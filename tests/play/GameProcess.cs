using System.Diagnostics;
using System.Globalization;
using System.Text;
using System.Text.RegularExpressions;
using MenuSystem;
using Nexo;

namespace Play;

/// <summary>
/// Runs the real program on a virtual screen, controls its mouse and keyboard, and takes screenshots. Positions are from 0 to 1, measured
/// from the upper left of the window.
/// </summary>
internal sealed class GameProcess : IDisposable
{
    private static readonly TimeSpan DefaultTimeout = TimeSpan.FromSeconds(30);

    private readonly string _screen;
    private readonly Process _process;
    private readonly StringBuilder _output = new();
    private readonly string _logFolder;
    private readonly string[] _olderLogs;
    private string? _windowId;
    private bool _isDisposed;

    public GameProcess(string screen, string folder, params string[] arguments)
        : this(screen, folder, new ProcessStartInfo(ProgramFile, arguments))
    {
    }

    /// <param name="folder">The data folder of the game.</param>
    /// <param name="start">How to start the program, for example with a wrapper or additional environment variables.</param>
    /// <param name="storedWindowSize">
    /// The window size to store in the folder, as for a returning player. If the folder does not exist yet, nothing is stored, and the
    /// window opens wide, as for a new player.
    /// </param>
    public GameProcess(string screen, string folder, ProcessStartInfo start, string storedWindowSize = "549 976 free")
    {
        if (Directory.Exists(folder))
        {
            File.WriteAllText(Path.Combine(folder, "window"), storedWindowSize);
        }

        _logFolder = Path.Combine(folder, "logs");
        _olderLogs = FindLogs();
        start.RedirectStandardOutput = true;
        start.RedirectStandardError = true;
        start.Environment["DISPLAY"] = screen;
        start.Environment["ORCHADO_DATA"] = folder;
        start.Environment["SDL_AUDIO_DRIVER"] = "dummy";
        start.Environment.Remove("WAYLAND_DISPLAY");
        _screen = screen;
        _process = Process.Start(start)!;
        _process.OutputDataReceived += OnOutputReceived;
        _process.ErrorDataReceived += OnOutputReceived;
        _process.BeginOutputReadLine();
        _process.BeginErrorReadLine();
    }

    /// <summary>All text that the program has written to the terminal so far.</summary>
    public string Output
    {
        get
        {
            lock (_output)
            {
                return _output.ToString();
            }
        }
    }

    /// <summary>The program's log so far. Empty if the program left because another instance was already using the same folder.</summary>
    public string Log => FindLogs().Except(_olderLogs).FirstOrDefault() is { } file ? File.ReadAllText(file) : "";

    public bool HasExited => _process.HasExited;

    /// <summary>The menu that was opened last.</summary>
    public MenuType CurrentMenu => Enum.Parse<MenuType>(FindLastInLog("The menu (.+) is open"));

    /// <summary>The lesson that started last, or an empty string.</summary>
    public string CurrentLesson => FindLastInLog("The lesson (.+) begins");

    /// <summary>
    /// The path in the environment variable PLAYED_PROGRAM, or the built program, whose folder is next to that of these tests.
    /// </summary>
    public static string ProgramFile
    {
        get
        {
            var configuredPath = Environment.GetEnvironmentVariable("PLAYED_PROGRAM");
            if (!string.IsNullOrEmpty(configuredPath))
            {
                return Path.GetFullPath(configuredPath);
            }

            var ownFolder = new DirectoryInfo(AppContext.BaseDirectory);
            var allPrograms = ownFolder.Parent!.Parent!.FullName;
            return Path.Combine(allPrograms, "Orchado", ownFolder.Name, "Orchado");
        }
    }

    /// <summary>The position and size of the window on the screen, in pixels from the upper left.</summary>
    /// <remarks>Some versions of xdotool count the title bar twice, so use the position only for comparisons.</remarks>
    public (int X, int Y, int Width, int Height) WindowArea
    {
        get
        {
            var output = Encoding.UTF8.GetString(CommandLineTool.Run(_screen, "xdotool", "getwindowgeometry", "--shell", WindowId));
            var values = output.Split('\n').Select(static line => line.Split('=')).Where(static parts => parts.Length == 2)
                .ToDictionary(static parts => parts[0], static parts => int.Parse(parts[1], CultureInfo.InvariantCulture));
            return (values["X"], values["Y"], values["WIDTH"], values["HEIGHT"]);
        }
    }

    private string WindowId => _windowId ??= WaitForWindow();

    public GameProcess WaitForFirstFrame()
    {
        WaitFor("first picture", () => Output.Contains("first picture", StringComparison.Ordinal));
        _ = WindowId;
        return this;
    }

    /// <summary>Waits until the farm has loaded.</summary>
    public void WaitForFarm() => WaitFor("the farm", () => Output.Contains("can be played", StringComparison.Ordinal));

    /// <summary>Waits until the program's log contains the given text.</summary>
    /// <param name="description">What the text means, for the error message.</param>
    public void WaitForLog(string description, string text) => WaitFor(description, () => Log.Contains(text, StringComparison.Ordinal));

    public void WaitFor(string description, Func<bool> condition) => WaitFor(description, condition, DefaultTimeout);

    public void WaitFor(string description, Func<bool> condition, TimeSpan timeout)
    {
        var stopwatch = Stopwatch.StartNew();
        while (!condition())
        {
            if (stopwatch.Elapsed > timeout)
            {
                // The constructor's caller does not have the object yet, so it cannot dispose of it.
                Dispose();
                throw new TimeoutException($"Waited more than {timeout.TotalSeconds} seconds for {description}.");
            }

            Thread.Sleep(50);
        }
    }

    /// <summary>
    /// Waits until the program uses hardly any processor time. Background work continues for a while after the farm has appeared.
    /// </summary>
    public void WaitUntilIdle() => WaitFor("an idle program", () =>
    {
        const double MaxMillisecondsPerSecond = 150;
        var previousTime = GetProcessorTime();
        Thread.Sleep(1000);
        return (GetProcessorTime() - previousTime).TotalMilliseconds < MaxMillisecondsPerSecond;
    });

    /// <summary>Waits until the program has ended, and returns its exit code.</summary>
    public int WaitForExit()
    {
        WaitFor("the end of the program", () => HasExited);
        _process.WaitForExit();
        return _process.ExitCode;
    }

    public Screenshot TakeScreenshot() => TakeScreenshot(WindowId);

    /// <summary>Takes screenshots until nothing moves any more, and returns the last one. For content that appears gradually.</summary>
    public Screenshot TakeScreenshotWithoutMovement()
    {
        var current = TakeScreenshot();
        WaitFor("a picture without movement", () =>
        {
            var previous = current;
            Thread.Sleep(500);
            current = TakeScreenshot();
            return current.GetDifference(previous) < 0.01;
        });
        return current;
    }

    /// <summary>Takes a screenshot of the whole screen, including other windows than the game's.</summary>
    public Screenshot TakeScreenshotOfScreen() => TakeScreenshot("root");

    /// <summary>Presses the mouse button at a position and keeps it pressed.</summary>
    public void PressMouse(double x, double y)
    {
        MoveMouse(x, y);
        RunXdotool("mousedown", "1");
        Thread.Sleep(100);
    }

    public void Click(double x, double y)
    {
        PressMouse(x, y);
        ReleaseMouse();
    }

    /// <summary>Moves the mouse to a position while its button is pressed.</summary>
    public void DragTo(double x, double y)
    {
        MoveMouse(x - 0.02, y - 0.02);
        Thread.Sleep(50);
        MoveMouse(x, y);
        Thread.Sleep(100);
    }

    public void ReleaseMouse()
    {
        RunXdotool("mouseup", "1");
        Thread.Sleep(100);
    }

    /// <summary>Double-clicks a position.</summary>
    public void DoubleClick(double x, double y)
    {
        MoveMouse(x, y);
        RunXdotool("click", "--repeat", "2", "--delay", "220", "1");
    }

    public void PressKey(string key) => RunXdotool("key", key);

    /// <summary>Presses the Tab key until the named control of the developer console has the keyboard focus.</summary>
    public void FocusControl(string control)
    {
        const int MaxPressCount = 200;
        var pressCount = 0;
        var focusedControl = "";
        while (focusedControl != control)
        {
            var logLength = Log.Length;
            PressKey("Tab");
            WaitFor(
                $"the control '{control}'",
                () => pressCount < MaxPressCount && Log.IndexOf("The keyboard is at", logLength, StringComparison.Ordinal) >= 0);
            focusedControl = FindLastInLog("The keyboard is at '(.+)'");
            pressCount++;
        }
    }

    public void Resize(int width, int height) => RunXdotool("windowsize", "--sync", WindowId, ToText(width), ToText(height));

    public void SwitchDesktop(int desktop) => RunXdotool("set_desktop", ToText(desktop));

    public void Minimise() => RunXdotool("windowminimize", "--sync", WindowId);

    public void Activate() => RunXdotool("windowactivate", "--sync", WindowId);

    /// <summary>Closes the window through the window manager.</summary>
    public void Close()
    {
        Activate();
        PressKey("alt+F4");
    }

    /// <summary>
    /// Sends a signal to the program. Uses the shell's kill command, because not every machine has a separate program for it.
    /// </summary>
    public void SendSignal(string signal) => CommandLineTool.Run(_screen, "sh", "-c", $"kill -{signal} {_process.Id}");

    /// <summary>Ends the program and releases the mouse button, which could not be pressed in the next program otherwise.</summary>
    public void Dispose()
    {
        if (_isDisposed)
        {
            return;
        }

        _isDisposed = true;
        RunXdotool("mouseup", "1");
        if (!_process.HasExited)
        {
            _process.Kill();
            _process.WaitForExit();
        }

        _process.Dispose();
        Console.WriteLine($"Output of the program:\n{Output}{Log}");
    }

    private TimeSpan GetProcessorTime()
    {
        _process.Refresh();
        return _process.TotalProcessorTime;
    }

    private Screenshot TakeScreenshot(string window)
    {
        // Let the program react to the last input first.
        Thread.Sleep(300);
        return new Screenshot(Texture.FromPng(CommandLineTool.Run(_screen, "import", "-window", window, "png:-")));
    }

    private string[] FindLogs() => Directory.Exists(_logFolder) ? Directory.GetFiles(_logFolder) : [];

    private static string ToText(int number) => number.ToString(CultureInfo.InvariantCulture);

    /// <summary>Returns the group of the last match of a pattern in the log, or an empty string.</summary>
    private string FindLastInLog(string pattern) => Regex.Match(Log, pattern, RegexOptions.RightToLeft).Groups[1].Value;

    private void MoveMouse(double x, double y)
    {
        var area = WindowArea;
        RunXdotool("mousemove", "--window", WindowId, ToText((int)(x * area.Width)), ToText((int)(y * area.Height)));
    }

    private void RunXdotool(params string[] arguments) => CommandLineTool.Run(_screen, "xdotool", arguments);

    /// <summary>Waits until the program has a visible window, and returns the window's ID.</summary>
    private string WaitForWindow()
    {
        var windowIds = "";
        WaitFor("a window", () =>
        {
            var output = CommandLineTool.Run(
                _screen, "xdotool", "search", "--onlyvisible", "--all", "--pid", ToText(_process.Id), "--name", ".");
            windowIds = Encoding.UTF8.GetString(output).Trim();
            return windowIds.Length > 0;
        });
        return windowIds.Split('\n')[^1];
    }

    private void OnOutputReceived(object sender, DataReceivedEventArgs line)
    {
        lock (_output)
        {
            _output.AppendLine(line.Data);
        }
    }
}
