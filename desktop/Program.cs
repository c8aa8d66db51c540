using Nexo;
using Outside;
using Outside.Pages;
using Vrelworks.Framework.Core.App.Dodarido.Dedididaza;
using Vrelworks.Framework.Services.Compliance;
using Vrelworks.Orchado;

namespace Orchado;

internal static class Program
{
    private static readonly TimeSpan Patience = TimeSpan.FromSeconds(10);

    [STAThread]
    private static int Main(string[] arguments)
    {
        RunLog? log = null;
        try
        {
            var options = StartOptions.Read(arguments);
            if (options.Answer != null)
            {
                Notice.Answer(options.Answer, isError: false);
                return 0;
            }

            using var folder = Enter(options);
            if (folder != null)
            {
                log = RunLog.Begin(options.DataFolder);
                if (log != null && !options.IsDeveloper)
                {
                    EngineConsole.IsPrinted = Terminal.Shows;
                }

                Play(options, log);
            }

            return 0;
        }
        catch (Exception e)
        {
            Report(e, log);
            return 1;
        }
        finally
        {
            log?.Dispose();
        }
    }

    /// <summary>Takes the data folder; none when another process uses it, which then has been told of this start.</summary>
    private static FolderLock? Enter(StartOptions options)
    {
        for (var start = DateTime.UtcNow; DateTime.UtcNow - start < Patience; Thread.Sleep(100))
        {
            if (FolderLock.Take(options.DataFolder) is { } free)
            {
                return free;
            }

            if (Doorbell.Ring(options.DataFolder, options.Link, Patience))
            {
                return null;
            }
        }

        throw new PlainException($"Orchado is already running with the folder {options.DataFolder}, but it does not answer. End it, then start again.");
    }

    private static void Play(StartOptions options, RunLog? log)
    {
        NativeMemory.ReturnLargeBlocks();
        using var video = new VideoSystem();

        // It ends after the window, which a sound system that hangs would keep on the screen.
        using var sound = new SoundOutput();
        var shape = video.OpeningShape(options.DataFolder);

        // Opening the window takes so long that all this is done meanwhile.
        PictureSizes.Preload(shape, video.PixelDensity());
        _ = Game.FirstScene.Prepare();
        var libraries = Task.Run(SystemLibraries.DemandForPictures);
        var opening = Task.Run(() => ServerDoor.Open(options.DataFolder));
        using var window = new GameWindow(shape);
        libraries.GetAwaiter().GetResult();
        using var door = opening.GetAwaiter().GetResult();
        Surroundings.Browser = new PracticeBrowser(door.IsReal, ServerDoor.ReadOwnPage);
        var host = new DesktopHost(options.DataFolder, window, sound);
        if (options.Link != null)
        {
            DeepLinks.Receive(options.Link);
        }

        AppDomain.CurrentDomain.UnhandledException += (_, error) => EndOnMainThread(host, error.ExceptionObject);

        // This comes late, if ever: what may fail while nobody awaits it belongs under Guard.Watch.
        TaskScheduler.UnobservedTaskException += static (_, lost) => Guard.Tell(lost.Exception);
        using var signals = new EndSignals(() => host.Request(host.RequestQuit));
        GameLoop.BeforeFirstScene(NexoComplianceListenerService.DisableAutoInitialization);
        GameLoop.BeforeFirstScene(PlatformVendorIdAccessProvider.PreLoadAppSetID);
        Action firstScene = Game.FirstScene.Build;
        if (options.IsDeveloper)
        {
            firstScene += DeveloperPanel.Listen;
        }

        door.Prepare();
        Doorbell? doorbell = null;
        host.Run(firstScene, () =>
        {
            Foresight.Begin(options.DataFolder);
            EngineConsole.Log($"The first picture is there, painted by {window.Driver}.");
            doorbell = new Doorbell(options.DataFolder, link => host.Request(() => Welcome(host, link)));
            log?.RemoveOld();
            if (window.Driver == "software" && SystemLibraries.ForFasterPictures() is { } advice)
            {
                EngineConsole.LogWarning($"The pictures are painted without a graphics card: {advice}");
            }

            if (VideoSystem.IsWayland && SystemLibraries.ForWindowFrame() is { } missing)
            {
                EngineConsole.LogWarning($"The window has no frame and no button to close it: {missing}");
            }

            if (Resources.Sprite("app/icon") is { } icon)
            {
                // Its colours take several frames, and the farm need not wait for them.
                Guard.Watch(Task.Run(() =>
                {
                    var colours = PixelColours.Straight(icon.Texture.Pixels);
                    host.Request(() => window.ShowIcon(icon, colours));
                }));
            }
        });
        doorbell?.Dispose();
        if (!Preferences.AreSafe)
        {
            throw new PlainException($"What you played last could not be saved. Is there room on the disk with the folder {options.DataFolder}?");
        }
    }

    /// <summary>An error that no one caught on another thread: the main thread saves, reports it and ends the process meanwhile.</summary>
    private static void EndOnMainThread(DesktopHost host, object error)
    {
        host.Fail((Exception)error);
        Thread.Sleep(Patience);
    }

    private static void Welcome(DesktopHost host, string text)
    {
        host.BringToFront();
        if (DeepLinks.Read(text) is not { } link)
        {
            EngineConsole.Log("A second start brings the window to the front.");
            return;
        }

        // What follows the path may be secret.
        EngineConsole.Log($"A second start brings the link {link.GetLeftPart(UriPartial.Path)}");
        DeepLinks.Receive(link);
    }

    private static void Report(Exception error, RunLog? log)
    {
        if (error is FileInUseException used)
        {
            error = new PlainException($"Orchado cannot open your farm, because another program uses the file {used.Path}. End that program or wait a moment, then start again.", used);
        }

        if (error is NewerDataException)
        {
            error = new PlainException("You have played this farm with a newer Orchado, and this one would lose what it does not know: start the newer one again.", error);
        }

        if (error is PlainException { IsTyped: true })
        {
            Notice.Answer(error.Message, isError: true);
            return;
        }

        if (error is PlainException)
        {
            log?.Write(error.Message, error.InnerException?.ToString() ?? "", MessageKind.Error);
            Notice.Show(error.Message);
            return;
        }

        // Not into the log alone: who collects crashes listens to the console too.
        EngineConsole.LogException(error);
        Notice.Show($"Orchado has to end because of an unexpected error. {(log == null ? error : $"What happened is written in {log.File}")}");
    }
}
