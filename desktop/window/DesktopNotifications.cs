using System.Collections.Concurrent;
using Nexo;
using Tmds.DBus.Protocol;

namespace Orchado;

/// <summary>Shows desktop notifications on Linux. Can be used from any thread.</summary>
internal sealed class DesktopNotifications
{
    private const string ServiceName = "org.freedesktop.Notifications";
    private const string ObjectPath = "/org/freedesktop/Notifications";

    /// <summary>
    /// The actions of a notification, as pairs of ID and label. The ID "default" stands for a click anywhere on the notification.
    /// </summary>
    private static readonly string[] NotificationActions = ["default", "Play"];

    private readonly ConcurrentDictionary<uint, Action> _clickHandlers = [];
    private Task _lastCall = Task.CompletedTask;
    private DBusConnection? _connection;

    /// <param name="onClicked">Called on another thread when the player clicks on the notification.</param>
    public Task Show(string title, string text, Action onClicked) => Enqueue(async connection =>
    {
        var call = CreateNotifyCall(connection, title, text);
        var id = await connection.CallMethodAsync(call, static (reply, _) => reply.GetBodyReader().ReadUInt32(), null);
        _clickHandlers[id] = onClicked;
    });

    /// <summary>Closes all notifications that are still shown.</summary>
    public Task CloseAll()
    {
        if (_connection == null)
        {
            return Task.CompletedTask;
        }

        return Enqueue(async connection =>
        {
            foreach (var id in _clickHandlers.Keys)
            {
                await connection.CallMethodAsync(CreateCloseCall(connection, id));
            }

            _clickHandlers.Clear();
        });
    }

    private static MessageBuffer CreateNotifyCall(DBusConnection connection, string title, string text)
    {
        const uint NewNotification = 0;
        const string NoIcon = "";
        const int DefaultTimeout = -1;
        // The desktop may interpret the text as markup.
        var escapedText = text.Replace("&", "&amp;", StringComparison.Ordinal).Replace("<", "&lt;", StringComparison.Ordinal);

        // The signature lists the D-Bus types of the values that follow.
        using var call = connection.GetMessageWriter();
        call.WriteMethodCallHeader(ServiceName, ObjectPath, ServiceName, "Notify", "susssasa{sv}i", MessageFlags.None);
        call.WriteString(Application.ProductName);
        call.WriteUInt32(NewNotification);
        call.WriteString(NoIcon);
        call.WriteString(title);
        call.WriteString(escapedText);
        call.WriteArray(NotificationActions);
        call.WriteDictionary(new Dictionary<string, VariantValue>());
        call.WriteInt32(DefaultTimeout);
        return call.CreateMessage();
    }

    private static MessageBuffer CreateCloseCall(DBusConnection connection, uint id)
    {
        using var call = connection.GetMessageWriter();
        call.WriteMethodCallHeader(ServiceName, ObjectPath, ServiceName, "CloseNotification", "u", MessageFlags.None);
        call.WriteUInt32(id);
        return call.CreateMessage();
    }

    /// <summary>Queues a D-Bus call. Queued calls run one after another, even if they come from different threads.</summary>
    private Task Enqueue(Func<DBusConnection, Task> call)
    {
        lock (_clickHandlers)
        {
            _lastCall = RunAfter(_lastCall, call);
            return _lastCall;
        }
    }

    /// <summary>
    /// Runs a call when the previous one has ended, so that calls keep their order. After an error, the next call opens a new connection.
    /// </summary>
    private async Task RunAfter(Task previousCall, Func<DBusConnection, Task> call)
    {
        await previousCall.ConfigureAwait(false);
        try
        {
            _connection ??= await Connect().ConfigureAwait(false);
            await call(_connection).ConfigureAwait(false);
        }
        catch (Exception e)
        {
            _connection?.Dispose();
            _connection = null;
            EngineConsole.Log($"The desktop could not show the notification: {e.Message}");
        }
    }

    private async Task<DBusConnection> Connect()
    {
        var address = DBusAddress.Session ?? throw new InvalidOperationException("There is no D-Bus session.");
        var connection = new DBusConnection(address);
        await connection.ConnectAsync();

        // The desktop sends this signal when the player clicks a notification.
        await connection.WatchSignalAsync(
            ServiceName,
            ObjectPath,
            ServiceName,
            "ActionInvoked",
            static (signal, _) => signal.GetBodyReader().ReadUInt32(),
            signal =>
            {
                if (signal.HasValue && _clickHandlers.GetValueOrDefault(signal.Value) is { } onClicked)
                {
                    onClicked();
                }
            },
            ObserverFlags.None,
            emitOnCapturedContext: false);
        return connection;
    }
}
