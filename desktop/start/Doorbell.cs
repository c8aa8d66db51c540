using System.IO.Pipes;
using System.Runtime.InteropServices;
using System.Text;
using Nexo;

namespace Orchado;

/// <summary>
/// How a second start with the same data folder reaches the first one, with the link it was given. What a crashed process leaves of
/// the pipe between them answers nobody and is replaced.
/// </summary>
internal sealed partial class Doorbell : IDisposable
{
    private const byte Heard = 1;
    private const int LongestSocketPath = 100;
    private const PipeOptions Options = PipeOptions.Asynchronous | PipeOptions.CurrentUserOnly;
    private static readonly TimeSpan Patience = TimeSpan.FromSeconds(2);

    private readonly CancellationTokenSource _end = new();
    private readonly string _folder;
    private readonly Func<string, Task> _onRing;

    /// <summary>Listens from now on.</summary>
    /// <param name="onRing">Gets the link, or an empty text, on another thread, and ends when it was acted on.</param>
    public Doorbell(string folder, Func<string, Task> onRing)
    {
        _folder = folder;
        _onRing = onRing;
        _ = Task.Run(Listen);
    }

    /// <summary>Tells the process that uses the folder of this start; false when it does not answer now, as while it starts or hears another.</summary>
    /// <param name="patience">How long one that was reached may take to answer.</param>
    public static bool Ring(string folder, Uri? link, TimeSpan patience)
    {
        try
        {
            if (FindAddress(folder) is not { } address)
            {
                return false;
            }

            using var pipe = new NamedPipeClientStream(".", address, PipeDirection.InOut, Options);
            pipe.Connect(500);
            LetOthersComeToFront();
            pipe.Write(Encoding.UTF8.GetBytes($"{link?.AbsoluteUri}\n"));
            using var limit = new CancellationTokenSource(patience);
            var answer = new byte[1];
            return pipe.ReadAsync(answer, limit.Token).AsTask().GetAwaiter().GetResult() == 1 && answer[0] == Heard;
        }
        catch (Exception e) when (e is IOException or TimeoutException or UnauthorizedAccessException or OperationCanceledException)
        {
            return false;
        }
    }

    public void Dispose() => _end.Cancel();

    /// <summary>The pipe is a file of the folder where the system has such files, takes a path of that length, and no folder has the name.</summary>
    private static string? AddressInside(string folder)
    {
        var inside = Path.Combine(folder, "doorbell");
        return !OperatingSystem.IsWindows() && Encoding.UTF8.GetByteCount(inside) <= LongestSocketPath && !Directory.Exists(inside) ? inside : null;
    }

    /// <summary>Elsewhere it has a name of its own, which a file of the folder tells: one folder has many paths, by links, short names and letter case.</summary>
    private static string AddressOf(Guid name) => OperatingSystem.IsWindows() ? $"orchado-{name:N}" : Path.Combine(Path.GetTempPath(), $"orchado-{name:N}");

    private static string NameFile(string folder) => Path.Combine(folder, "doorbell.name");

    private static string ChooseAddress(string folder)
    {
        if (AddressInside(folder) is { } inside)
        {
            return inside;
        }

        var name = Guid.NewGuid();
        BusyFile.Outlast(() => File.WriteAllText(NameFile(folder), $"{name:N}"));
        return AddressOf(name);
    }

    private static string? FindAddress(string folder) => AddressInside(folder)
        ?? (File.Exists(NameFile(folder)) && Guid.TryParseExact(WholeFile.ReadText(NameFile(folder)), "N", out var name) ? AddressOf(name) : null);

    /// <summary>Windows lets only the program that the player has just used bring a window to the front, or whom that one allows it.</summary>
    private static void LetOthersComeToFront()
    {
        const int Everybody = -1;
        if (OperatingSystem.IsWindows())
        {
            _ = AllowSetForegroundWindow(Everybody);
        }
    }

    [LibraryImport("user32")]
    [return: MarshalAs(UnmanagedType.Bool)]
    private static partial bool AllowSetForegroundWindow(int process);

    private async Task Listen()
    {
        string? address = null;
        var said = "";
        while (!_end.IsCancellationRequested)
        {
            try
            {
                using var pipe = new NamedPipeServerStream(address ??= ChooseAddress(_folder), PipeDirection.InOut, 1, PipeTransmissionMode.Byte, Options);
                await pipe.WaitForConnectionAsync(_end.Token);
                await _onRing(await ReadLine(pipe)).WaitAsync(_end.Token);
                pipe.WriteByte(Heard);
            }
            catch (OperationCanceledException)
            {
                // The program ends, or the caller said nothing in time.
            }
            catch (Exception e)
            {
                if (e.Message != said)
                {
                    EngineConsole.LogWarning($"A second start could not be heard: {said = e.Message}");
                }

                await Task.Delay(Patience);
            }
        }
    }

    /// <summary>Reads up to the end of the line; whatever is longer than a link may be is cut off, and no link any more.</summary>
    private async Task<string> ReadLine(NamedPipeServerStream pipe)
    {
        using var limit = CancellationTokenSource.CreateLinkedTokenSource(_end.Token);
        limit.CancelAfter(Patience);
        var line = new byte[DeepLinks.Longest + 1];
        var length = 0;
        while (length < line.Length && !line.AsSpan(0, length).Contains((byte)'\n'))
        {
            var count = await pipe.ReadAsync(line.AsMemory(length), limit.Token);
            if (count == 0)
            {
                break;
            }

            length += count;
        }

        return Encoding.UTF8.GetString(line, 0, length).TrimEnd('\n');
    }
}
