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

            using var folder = TryLockDataFolder(options);
            if (folder == null)
            {
                return 0;
            }

            log = RunLog.TryCreate(options.DataFolder);
            if (log != null && !options.IsDeveloper)
            {
                EngineConsole.PrintFilter = TerminalFilter.Includes;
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

            Thread.Sleep(100);
        }

        throw new UserFacingException($"Orchado is already running with the folder {options.DataFolder}, but it does not answer. End it, then start again.");
    }

    private static void RunGame(StartOptions options, RunLog? log)
    {
        NativeMemory.ReturnLargeBlocks();
        using var video = new VideoSystem();

        // The sound is disposed after the window, because a sound system that hangs would keep the window on the screen.
        using var sound = new SoundOutput();
        var shape = video.GetInitialShape(options.DataFolder);

        // Opening the window takes a while, so the following work runs in parallel.
        PictureSizes.Preload(shape, video.GetPixelDensity());
        _ = Game.FirstScene.Prepare();
        var verification = Task.Run(SystemLibraries.VerifyPictureLibraries);
        var installation = Task.Run(() => ServerRoutingHandler.Install(options.DataFolder));
        using var window = new GameWindow(shape);
        verification.GetAwaiter().GetResult();
        using var servers = installation.GetAwaiter().GetResult();
        PlatformServices.Browser = new SimulatedBrowser(servers.UsesRealNetwork, ServerRoutingHandler.ReadEmbeddedPage);

        var host = new DesktopHost(options.DataFolder, window, sound);
        if (options.Link != null)
        {
            DeepLinks.HandleLink(options.Link);
        }

        AppDomain.CurrentDomain.UnhandledException += (_, e) => FailOnMainThread(host, (Exception)e.ExceptionObject);

        // This event is raised late, if at all. Tasks that nobody awaits should be passed to Guard.FireAndForget.
        TaskScheduler.UnobservedTaskException += static (_, e) => Guard.LogFailure(e.Exception);
        using var signals = new TerminationSignals(() => host.RunOnMainThread(host.RequestQuit));

        GameLoop.BeforeFirstScene(NexoComplianceListenerService.DisableAutoInitialization);
        GameLoop.BeforeFirstScene(PlatformVendorIdAccessProvider.PreLoadAppSetID);
        Action firstScene = Game.FirstScene.Build;
        if (options.IsDeveloper)
        {
            firstScene += DeveloperPanel.Initialize;
        }

        servers.WarmUp();
        SingleInstancePipe? secondStarts = null;
        host.Run(firstScene, onFirstFrame: () =>
        {
            StartupProfile.Start(options.DataFolder);
            EngineConsole.Log($"The first picture is there, painted by {window.RendererName}.");
            secondStarts = new SingleInstancePipe(options.DataFolder, link => host.RunOnMainThread(() => HandleSecondStart(host, link)));
            log?.DeleteOldLogs();
            WarnAboutMissingLibraries(window);
            SetWindowIcon(host, window);
        });
        secondStarts?.Dispose();

        if (!Preferences.AreSaved)
        {
            throw new UserFacingException($"What you played last could not be saved. Is there room on the disk with the folder {options.DataFolder}?");
        }
    }

    private static void WarnAboutMissingLibraries(GameWindow window)
    {
        if (window.RendererName == "software" && SystemLibraries.GetGraphicsCardAdvice() is { } graphicsAdvice)
        {
            EngineConsole.LogWarning($"The pictures are painted without a graphics card: {graphicsAdvice}");
        }

        if (VideoSystem.IsWayland && SystemLibraries.GetWindowFrameAdvice() is { } frameAdvice)
        {
            EngineConsole.LogWarning($"The window has no frame and no button to close it: {frameAdvice}");
        }
    }

    private static void SetWindowIcon(DesktopHost host, GameWindow window)
    {
        if (Resources.FindSprite("app/icon") is not { } icon)
        {
            return;
        }

        // Converting the colours takes as long as several frames, so it runs on another thread.
        Guard.FireAndForget(Task.Run(() =>
        {
            var pixels = PixelColors.ToStraightAlpha(icon.Texture.Pixels);
            host.RunOnMainThread(() => window.SetIcon(icon, pixels));
        }));
    }

    /// <summary>Passes an uncaught error to the main thread, and waits while the main thread saves the game and ends the process.</summary>
    private static void FailOnMainThread(DesktopHost host, Exception error)
    {
        host.Fail(error);
        Thread.Sleep(ResponseTimeout);
    }

    /// <param name="text">The link of the second start, or an empty text.</param>
    private static void HandleSecondStart(DesktopHost host, string text)
    {
        host.BringToFront();
        if (DeepLinks.Parse(text) is not { } link)
        {
            EngineConsole.Log("A second start brings the window to the front.");
            return;
        }

        // The query of the link may contain secrets, so it is not logged.
        EngineConsole.Log($"A second start brings the link {link.GetLeftPart(UriPartial.Path)}");
        DeepLinks.HandleLink(link);
    }

    private static void ShowError(Exception error, RunLog? log)
    {
        if (ToUserFacing(error) is not { } userFacing)
        {
            // Crash reporting listens to the console, so the error is not written to the log file alone.
            EngineConsole.LogException(error);
            var details = log == null ? error.ToString() : $"What happened is written in {log.File}";
            ProgramOutput.ShowError($"Orchado has to end because of an unexpected error. {details}");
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

    /// <summary>Returns the error with a message for the player, or null if the error is unexpected.</summary>
    private static UserFacingException? ToUserFacing(Exception error) => error switch
    {
        UserFacingException userFacing => userFacing,
        FileInUseException inUse => new UserFacingException(
            $"Orchado cannot open your farm, because another program uses the file {inUse.Path}. End that program or wait a moment, then start again.", inUse),
        NewerDataException => new UserFacingException(
            "You have played this farm with a newer Orchado, and this one would lose what it does not know: start the newer one again.", error),
        _ => null,
    };
}
