/*
 * Sends notifications over the D-Bus session bus and runs a callback when the player clicks one.
 * Show and Clear hand their work to Do, which chains it behind the previous task, so calls go out
 * one at a time in the order they were queued. The first work opens the connection, and later work
 * shares it. Connect also subscribes to clicks, which are matched to callbacks through the IDs
 * that the service returned.
 */
using System.Collections.Concurrent;
using Nexo;
using Tmds.DBus.Protocol;

namespace Orchado;

/// <summary>Shows short messages through the service that desktops on Linux have for them. Any thread.</summary>
internal sealed class DesktopNotices
{
    private const string Service = "org.freedesktop.Notifications";
    private const string Path = "/org/freedesktop/Notifications";

    /// <summary>A click anywhere on the message, and what a button for it would say.</summary>
    private static readonly string[] Answers = ["default", "Play"];

    /// <summary>
    /// Maps the ID that the service gave a message to its click callback. It also serves as the
    /// lock for the queue in Do.
    /// </summary>
    private readonly ConcurrentDictionary<uint, Action> _shown = [];
    private Task _work = Task.CompletedTask;
    private DBusConnection? _connection;

    /// <param name="onClicked">Called on another thread.</param>
    public Task Show(string title, string text, Action onClicked) => Do(async connection =>
        _shown[await connection.CallMethodAsync(Notify(connection, title, text), static (answer, _) => answer.GetBodyReader().ReadUInt32(), null)] = onClicked);

    /// <summary>Removes what is still to be seen.</summary>
    public Task Clear() => _connection == null ? Task.CompletedTask : Do(async connection =>
    {
        foreach (var id in _shown.Keys)
        {
            await connection.CallMethodAsync(Close(connection, id));
        }

        _shown.Clear();
    });

    private static MessageBuffer Notify(DBusConnection connection, string title, string text)
    {
        using var call = connection.GetMessageWriter();
        // The signature must match the writes below in type and order: s is a string, u a uint, as
        // the answers, a{sv} the empty dictionary and i the final int.
        call.WriteMethodCallHeader(Service, Path, Service, "Notify", "susssasa{sv}i", MessageFlags.None);
        call.WriteString(Application.ProductName);
        call.WriteUInt32(0);
        call.WriteString("");
        call.WriteString(title);
        // The ampersand has to be replaced first. "a<b" becomes "a&lt;b"; in the reverse order it
        // would end as "a&amp;lt;b".
        call.WriteString(text.Replace("&", "&amp;", StringComparison.Ordinal).Replace("<", "&lt;", StringComparison.Ordinal));
        call.WriteArray(Answers);
        call.WriteDictionary(new Dictionary<string, VariantValue>());
        call.WriteInt32(-1);
        return call.CreateMessage();
    }

    private static MessageBuffer Close(DBusConnection connection, uint id)
    {
        using var call = connection.GetMessageWriter();
        call.WriteMethodCallHeader(Service, Path, Service, "CloseNotification", "u", MessageFlags.None);
        call.WriteUInt32(id);
        return call.CreateMessage();
    }

    /// <summary>Does one thing after the other over the connection.</summary>
    private Task Do(Func<DBusConnection, Task> work)
    {
        // Reading the last task and replacing it must be one step, or two threads could chain to
        // the same task and run side by side.
        lock (_shown)
        {
            return _work = DoAfter(_work, work);
        }
    }

    private async Task DoAfter(Task earlier, Func<DBusConnection, Task> work)
    {
        await earlier.ConfigureAwait(false);
        try
        {
            await work(_connection ??= await Connect().ConfigureAwait(false)).ConfigureAwait(false);
        }
        catch (Exception e)
        {
            // Dropping the connection makes the next work in the queue open a new one. The
            // exception ends here, so callers see a completed task.
            _connection?.Dispose();
            _connection = null;
            EngineConsole.Log($"The desktop shows no messages: {e.Message}");
        }
    }

    private async Task<DBusConnection> Connect()
    {
        var connection = new DBusConnection(DBusAddress.Session ?? throw new InvalidOperationException("It has no session bus."));
        await connection.ConnectAsync();
        await connection.WatchSignalAsync(
            Service,
            Path,
            Service,
            "ActionInvoked",
            static (signal, _) => signal.GetBodyReader().ReadUInt32(),
            signal =>
            {
                // Only the ID is read from the signal, and IDs without a callback here are
                // ignored.
                if (signal.HasValue && _shown.GetValueOrDefault(signal.Value) is { } clicked)
                {
                    clicked();
                }
            },
            ObserverFlags.None,
            emitOnCapturedContext: false);
        return connection;
    }
}
