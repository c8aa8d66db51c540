using Nexo;
using Outside;
using Outside.Pages;
using Vrelworks.Framework.Core.App.Dodarido.Dedididaza;
using Vrelworks.Framework.Services.Compliance;
using Vrelworks.Orchado;

namespace Orchado;

internal static class Program
{
    private static readonly TimeSpan ResponseTimeout = TimeSpan.FromSeconds(10);
    private static readonly TimeSpan LockRetryDelay = TimeSpan.FromMilliseconds(100);

    [STAThread]
    private static int Main(string[] arguments)
    {
        RunLog? log = null;
        try
        {
            var options = StartOptions.Read(arguments);
            if (options.TextToPrint != null)
            {
                ProgramOutput.Print(options.TextToPrint, isError: false);
                return 0;
            }

            using var folderLock = TryLockDataFolder(options);
            if (folderLock == null)
            {
                // The game that is already running has been notified, and comes to the front.
                return 0;
            }

            log = RunLog.TryCreate(options.DataFolder);
            if (log != null && !options.IsDeveloper)
            {
                EngineConsole.PrintFilter = TerminalFilter.ShouldPrint;
            }

            RunGame(options, log);
            return 0;
        }
        catch (Exception e)
        {
            ShowError(e, log);
            return 1;
        }
        finally
        {
            log?.Dispose();
        }
    }

    /// <summary>Locks the data folder. If another process uses the folder, notifies that process and returns null.</summary>
    private static FolderLock? TryLockDataFolder(StartOptions options)
    {
        var deadline = DateTime.UtcNow + ResponseTimeout;
        while (DateTime.UtcNow < deadline)
        {
            if (FolderLock.TryAcquire(options.DataFolder) is { } folderLock)
            {
                return folderLock;
            }

            if (SingleInstancePipe.TryNotifyRunningGame(options.DataFolder, options.Link, ResponseTimeout))
            {
                return null;
            }

            // The other process may still be starting or quitting.
            Thread.Sleep(LockRetryDelay);
        }

        throw new UserFacingException(
            $"Orchado is already running with the folder {options.DataFolder}, but does not respond. Close it, then start again.");
    }

    private static void RunGame(StartOptions options, RunLog? log)
    {
        NativeMemory.ReturnLargeBlocksToSystem();
        using var video = new VideoSystem();

        // Dispose the sound after the window. Otherwise, a sound system that hangs would keep the window on screen.
        using var sound = new SoundOutput();
        var windowSize = video.GetInitialSize(options.DataFolder);

        // Opening the window takes a while, so the following work runs in parallel.
        ImagePreloader.PreloadForWindow(windowSize, video.GetPixelDensity());
        _ = Game.FirstScene.WarmUp();
        var libraryVerification = Task.Run(SystemLibraryChecker.VerifyImageLibraries);
        var routingSetup = Task.Run(() => ServerRoutingHandler.Install(options.DataFolder));
        using var window = new GameWindow(windowSize);
        libraryVerification.GetAwaiter().GetResult();
        using var routingHandler = routingSetup.GetAwaiter().GetResult();
        PlatformServices.Browser = new SimulatedBrowser(routingHandler.UsesRealNetwork, ServerRoutingHandler.ReadEmbeddedPage);

        RunInWindow(options, log, window, sound, routingHandler);
    }

    private static void RunInWindow(
        StartOptions options, RunLog? log, GameWindow window, SoundOutput sound, ServerRoutingHandler routingHandler)
    {
        var host = new DesktopHost(options.DataFolder, window, sound);
        if (options.Link != null)
        {
            DeepLinks.HandleLink(options.Link);
        }

        HandleUncaughtErrors(host);
        using var signals = new TerminationSignals(() => host.RunOnMainThread(host.RequestQuit));
        GameLoop.BeforeFirstScene(NexoComplianceListenerService.DisableAutoInitialization);
        GameLoop.BeforeFirstScene(PlatformVendorIdAccessProvider.PreLoadAppSetID);
        Action buildFirstScene = Game.FirstScene.Build;
        if (options.IsDeveloper)
        {
            buildFirstScene += DeveloperPanel.Initialize;
        }

        routingHandler.WarmUp();
        SingleInstancePipe? instancePipe = null;
        host.Run(buildFirstScene, onFirstFrame: () =>
        {
            StartupProfile.Start(options.DataFolder);
            EngineConsole.Log($"The first picture is there, painted by {window.RendererName}.");
            instancePipe = new SingleInstancePipe(options.DataFolder, link => host.RunOnMainThread(() => HandleSecondStart(host, link)));
            log?.DeleteOldLogs();
            WarnAboutMissingLibraries(window);
            SetWindowIcon(host, window);
        });
        instancePipe?.Dispose();

        if (!Preferences.LastSaveSucceeded)
        {
            throw new UserFacingException(
                $"Your latest progress could not be saved. Check whether the disk with the folder {options.DataFolder} is full.");
        }
    }

    private static void HandleUncaughtErrors(DesktopHost host)
    {
        AppDomain.CurrentDomain.UnhandledException += (_, e) => ThrowAndWaitForExit(host, (Exception)e.ExceptionObject);

        // This event is raised late, if at all. Tasks that nobody awaits should be passed to SafeInvoker.FireAndForget.
        TaskScheduler.UnobservedTaskException += static (_, e) => SafeInvoker.LogFailure(e.Exception);
    }

    private static void WarnAboutMissingLibraries(GameWindow window)
    {
        if (window.RendererName == "software" && SystemLibraryChecker.GetGraphicsCardAdvice() is { } graphicsAdvice)
        {
            EngineConsole.LogWarning($"The game runs without the graphics card: {graphicsAdvice}");
        }

        if (VideoSystem.IsWayland && SystemLibraryChecker.GetWindowFrameAdvice() is { } frameAdvice)
        {
            EngineConsole.LogWarning($"The window has no title bar and no close button: {frameAdvice}");
        }
    }

    private static void SetWindowIcon(DesktopHost host, GameWindow window)
    {
        if (Resources.FindSprite("app/icon") is not { } icon)
        {
            return;
        }

        // Converting the colours takes as long as several frames, so it runs on another thread.
        SafeInvoker.FireAndForget(Task.Run(() =>
        {
            var pixels = PixelColors.ToStraightAlpha(icon.Texture.Pixels);
            host.RunOnMainThread(() => window.SetIcon(icon, pixels));
        }));
    }

    /// <summary>Passes an uncaught error to the main thread, and waits while the main thread saves the game and ends the process.</summary>
    private static void ThrowAndWaitForExit(DesktopHost host, Exception error)
    {
        host.ThrowOnMainThread(error);
        Thread.Sleep(ResponseTimeout);
    }

    /// <param name="linkText">The link of the second start, or an empty string.</param>
    private static void HandleSecondStart(DesktopHost host, string linkText)
    {
        host.BringToFront();
        if (DeepLinks.Parse(linkText) is not { } link)
        {
            EngineConsole.Log("The game was started a second time. Bringing its window to the front.");
            return;
        }

        // The query of the link may contain secrets, so it is not logged.
        EngineConsole.Log($"The game was started a second time, with the link {link.GetLeftPart(UriPartial.Path)}");
        DeepLinks.HandleLink(link);
    }

    private static void ShowError(Exception error, RunLog? log)
    {
        if (ToUserFacingException(error) is not { } userFacing)
        {
            // Crash reporting listens to the console, so writing the error only to the log file is not enough.
            EngineConsole.LogException(error);
            var details = log == null ? error.ToString() : $"The log file contains the details: {log.FilePath}";
            ProgramOutput.ShowError($"Orchado had to close because of an unexpected error. {details}");
            return;
        }

        if (userFacing.IsCommandLineError)
        {
            ProgramOutput.Print(userFacing.Message, isError: true);
            return;
        }

        log?.Write(userFacing.Message, userFacing.InnerException?.ToString() ?? "", MessageKind.Error);
        ProgramOutput.ShowError(userFacing.Message);
    }

    /// <summary>
    /// Converts an expected error to an exception with a message for the player. Returns null if the error is unexpected.
    /// </summary>
    private static UserFacingException? ToUserFacingException(Exception error) => error switch
    {
        UserFacingException userFacing => userFacing,
        FileInUseException { InnerException: UnauthorizedAccessException } denied => new UserFacingException(
            $"Orchado cannot open your farm, because access to the file {denied.Path} is denied. "
            + "It may be write-protected or belong to another user, or another program may be using it. "
            + "Restore your access, then start again.",
            denied),
        FileInUseException inUse => new UserFacingException(
            $"Orchado cannot open your farm, because another program is using the file {inUse.Path}. Close that program, then start again.",
            inUse),
        NewerDataException => new UserFacingException(
            "This farm was last played with a newer version of Orchado. Start the newer version again, because this one would lose data.",
            error),
        _ => null,
    };
}
