using Vrelworks.Framework.Core.Providers;
using Vrelworks.Framework.Logging;
using Vrelworks.Framework.Services.Analytics.Events.Upload;

namespace Vrelworks.Framework.Services.Analytics.Events.Buffers;

/// <summary>The simplest buffer. Stores events in one file and uploads them one at a time, all on the main thread.</summary>
public sealed class BufferSync : AbstractBuffer
{
    private readonly Logger _logger = Logger.Factory.Create<BufferSync>();
    private readonly string _filename;
    private readonly VAConfig _config;
    private readonly IHttpAdapter _httpAdapter;
    private readonly List<Event> _buffer;
    private bool _isInProgress;
    private string _isSdkOnline = VAConfig.AnalyticsEventPayloadValueClientOnline;

    /// <param name="adapter">Not used. All buffers that write a text file have the same parameters.</param>
    public BufferSync(string fileName, VAConfig config, ISceneAdapter adapter, IHttpAdapter httpAdapter)
    {
        _filename = $"{PathProvider.persistentDataPath}/{fileName}";
        _config = config;
        _httpAdapter = httpAdapter;
        _logger.Info("Buffer created");
        _buffer = EventFile.Read(_filename);
        SendOldestEvent();
    }

    public override void Send(Event ev)
    {
        EventUtils.AddEventCreateClientTimestampToPayload(ev);
        EventUtils.AddOnlineStatusToPayload(ev, _isSdkOnline);
        _buffer.Add(ev);
        Persist();
        SendOldestEvent();
    }

    public override void Persist() => EventFile.Write(_filename, _buffer);

    public override void KickQueue()
    {
    }

    public override void DestroyBuffer()
    {
    }

    public override bool HasPendingEvents() => _buffer.Count > 0;

    private void SendOldestEvent()
    {
        if (!_isInProgress && _buffer.Count > 0)
        {
            _isInProgress = true;
            _httpAdapter.SendEvent(_config, _buffer[0], OnSuccess, OnFailure, uid: 0);
        }
    }

    private void OnSuccess(long _)
    {
        _isSdkOnline = VAConfig.AnalyticsEventPayloadValueClientOnline;
        _buffer.RemoveAt(0);
        _isInProgress = false;
        Persist();
        SendOldestEvent();
    }

    /// <summary>Keeps the event in the buffer. The next call to <see cref="Send"/> starts another attempt.</summary>
    private void OnFailure(long _)
    {
        _isSdkOnline = VAConfig.AnalyticsEventPayloadValueClientOffline;
        if (_buffer[0].p?.ContainsKey(VAConfig.AnalyticsEventPayloadKeyEventCreateIsClientOnline) == true)
        {
            EventUtils.AddOnlineStatusToPayload(_buffer[0], _isSdkOnline);
        }

        _isInProgress = false;
    }
}
