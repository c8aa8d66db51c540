using System.IO.Pipes;
using System.Net.Sockets;
using System.Runtime.InteropServices;
using System.Text;
using Nexo;

namespace Orchado;

/// <summary>
/// Notifies the running game if the player starts it again with the same data folder, and passes on the link that the second process was
/// started with.
/// </summary>
/// <remarks>The pipe of a crashed process does not respond and is replaced.</remarks>
internal sealed partial class SingleInstancePipe : IDisposable
{
    private const byte Acknowledgement = 1;
    private const int MaxSocketPathLength = 100;
    private const PipeOptions Options = PipeOptions.Asynchronous | PipeOptions.CurrentUserOnly;
    private static readonly TimeSpan ConnectTimeout = TimeSpan.FromMilliseconds(500);
    private static readonly TimeSpan ReadTimeout = TimeSpan.FromSeconds(2);
    private static readonly TimeSpan RetryDelay = TimeSpan.FromSeconds(2);

    private readonly CancellationTokenSource _cancellation = new();
    private readonly string _folder;
    private readonly Func<string, Task> _onSecondInstanceStarted;

    /// <summary>Starts listening for notifications from later starts of the game.</summary>
    /// <param name="onSecondInstanceStarted">
    /// Called on another thread with the link or an empty string. The second process awaits the task.
    /// </param>
    public SingleInstancePipe(string folder, Func<string, Task> onSecondInstanceStarted)
    {
        _folder = folder;
        _onSecondInstanceStarted = onSecondInstanceStarted;
        _ = Task.Run(ListenForSecondInstances);
    }

    /// <summary>Notifies the running game that it was started again with the same data folder.</summary>
    /// <param name="timeout">How long to wait for a response after connecting.</param>
    /// <returns>False if the process does not respond, for example because it is still starting or handling another start.</returns>
    public static bool TryNotifyRunningGame(string folder, Uri? link, TimeSpan timeout)
    {
        try
        {
            if (FindPipeName(folder) is not { } pipeName)
            {
                return false;
            }

            using var pipe = new NamedPipeClientStream(".", pipeName, PipeDirection.InOut, Options);
            pipe.Connect(ConnectTimeout);
            AllowRunningGameToTakeFocus();
            pipe.Write(Encoding.UTF8.GetBytes($"{link?.AbsoluteUri}\n"));

            using var cancellation = new CancellationTokenSource(timeout);
            var response = new byte[1];
            var byteCount = pipe.ReadAsync(response, cancellation.Token).AsTask().GetAwaiter().GetResult();
            return byteCount == 1 && response[0] == Acknowledgement;
        }
        catch (Exception e) when (
            e is IOException or SocketException or TimeoutException or UnauthorizedAccessException or OperationCanceledException)
        {
            return false;
        }
    }

    public void Dispose() => _cancellation.Cancel();

    /// <summary>
    /// Returns the path of a socket inside the folder, or null if the system does not support socket files, the path is too long or a
    /// folder has the same name.
    /// </summary>
    private static string? FindSocketPath(string folder)
    {
        var path = Path.Combine(folder, "doorbell");
        var canBeSocket = !OperatingSystem.IsWindows() && Encoding.UTF8.GetByteCount(path) <= MaxSocketPathLength && !Directory.Exists(path);
        return canBeSocket ? path : null;
    }

    /// <summary>
    /// Returns the pipe's name for a data folder that cannot contain the pipe itself. The name contains an ID that is stored in the folder,
    /// because different paths can lead to the same folder.
    /// </summary>
    private static string GetPipeName(Guid id)
    {
        var name = $"orchado-{id:N}";
        return OperatingSystem.IsWindows() ? name : Path.Combine(Path.GetTempPath(), name);
    }

    private static string GetIdFilePath(string folder) => Path.Combine(folder, "doorbell.name");

    /// <summary>
    /// Returns a name for the pipe that belongs to a data folder. If the folder cannot contain the pipe itself, stores the pipe's ID there,
    /// so that <see cref="FindPipeName"/> can find the pipe.
    /// </summary>
    private static string CreatePipeName(string folder)
    {
        if (FindSocketPath(folder) is { } socketPath)
        {
            return socketPath;
        }

        var pipeId = Guid.NewGuid();
        LockedFile.RetryWhileLocked(() => File.WriteAllText(GetIdFilePath(folder), $"{pipeId:N}"));
        return GetPipeName(pipeId);
    }

    /// <summary>Returns the name of the running game's pipe, or null if no game has created a pipe for the data folder.</summary>
    private static string? FindPipeName(string folder)
    {
        // On Unix, the path of a socket is a valid name for a pipe.
        if (FindSocketPath(folder) is { } socketPath)
        {
            return socketPath;
        }

        var idFile = GetIdFilePath(folder);
        if (File.Exists(idFile) && Guid.TryParseExact(AtomicFile.ReadText(idFile), "N", out var pipeId))
        {
            return GetPipeName(pipeId);
        }

        return null;
    }

    /// <summary>
    /// Allows the running game to bring its window to the front. Windows reserves this for the program that the player used last.
    /// </summary>
    private static void AllowRunningGameToTakeFocus()
    {
        const int AnyProcess = -1;
        if (OperatingSystem.IsWindows())
        {
            _ = AllowSetForegroundWindow(AnyProcess);
        }
    }

    [LibraryImport("user32")]
    [return: MarshalAs(UnmanagedType.Bool)]
    private static partial bool AllowSetForegroundWindow(int process);

    private async Task ListenForSecondInstances()
    {
        string? pipeName = null;
        var lastError = "";
        while (!_cancellation.IsCancellationRequested)
        {
            try
            {
                pipeName ??= CreatePipeName(_folder);
                using var pipe = new NamedPipeServerStream(
                    pipeName, PipeDirection.InOut, maxNumberOfServerInstances: 1, PipeTransmissionMode.Byte, Options);
                await pipe.WaitForConnectionAsync(_cancellation.Token);
                var link = await ReadLine(pipe);
                await _onSecondInstanceStarted(link).WaitAsync(_cancellation.Token);
                pipe.WriteByte(Acknowledgement);
            }
            catch (OperationCanceledException)
            {
                // The game is ending, or the second process sent nothing in time.
            }
            catch (Exception e)
            {
                // The same error may occur at each attempt, but is logged only once.
                if (e.Message != lastError)
                {
                    EngineConsole.LogWarning($"A second start of the game could not be handled: {e.Message}");
                    lastError = e.Message;
                }

                await Task.Delay(RetryDelay);
            }
        }
    }

    /// <summary>
    /// Reads the line that contains the link. Stops one byte after the maximum length of a link, so that a longer link is rejected later.
    /// </summary>
    private async Task<string> ReadLine(NamedPipeServerStream pipe)
    {
        using var cancellation = CancellationTokenSource.CreateLinkedTokenSource(_cancellation.Token);
        cancellation.CancelAfter(ReadTimeout);
        var line = new byte[DeepLinks.MaxLength + 1];
        var length = 0;
        while (length < line.Length && !line.AsSpan(0, length).Contains((byte)'\n'))
        {
            var byteCount = await pipe.ReadAsync(line.AsMemory(length), cancellation.Token);
            if (byteCount == 0)
            {
                break;
            }

            length += byteCount;
        }

        return Encoding.UTF8.GetString(line, 0, length).TrimEnd('\n');
    }
}
