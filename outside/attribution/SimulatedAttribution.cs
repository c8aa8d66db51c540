using System.Globalization;
using System.Text.Json;
using Nexo;

namespace Outside.Attribution;

/// <summary>
/// Finds every player without any advertisement. What it would send stands in a file of the data folder, begun anew by each run; what is told
/// before the start waits for it.
/// </summary>
public sealed class SimulatedAttribution : IAttribution
{
    private const string Key = "practice_attribution_id";
    private const int FramesToKnowDevice = 20;
    private readonly Queue<string> _waiting = [];
    private IAttributionReceiver? _receiver;
    private string? _file;
    private int _startFrame = -1;

    public void Initialize(string developerKey, string? appId, IAttributionReceiver receiver) => _receiver = receiver;

    public void SetCustomerUserId(string? id) => Send("customer", id);

    public void Start()
    {
        if (_startFrame >= 0)
        {
            return;
        }

        _startFrame = Time.Frame;
        _file = Path.Combine(GameLoop.Host.DataFolder, "attribution.txt");
        File.WriteAllText(_file, "");
        while (_waiting.TryDequeue(out var line))
        {
            Write(line);
        }

        var receiver = _receiver;
        Task.Run(() => receiver?.onConversionDataSuccess("""{"af_status":"Organic","is_first_launch":true,"campaign":null}"""));
    }

    public void SendEvent(string name, IReadOnlyDictionary<string, string?>? values) => Send(name, values);

    public string GetId()
    {
        if (_startFrame < 0 || Time.Frame < _startFrame + FramesToKnowDevice)
        {
            return "";
        }

        if (!Preferences.Has(Key))
        {
            Preferences.SetText(Key, string.Create(CultureInfo.InvariantCulture, $"{Clock.UtcNow.Ticks / 10000}-{Guid.NewGuid():N}"));
            Preferences.SaveSoon();
        }

        return Preferences.GetText(Key) ?? "";
    }

    public void SetSharingFilterForPartners(params string[] partners) => Send("sharing filter", partners);

    public void SetConsent(AttributionConsent consent) => Send("consent", consent);

    public IReadOnlyDictionary<string, object?>? ReadCallback(string text) =>
        JsonSerializer.Deserialize<Dictionary<string, JsonElement>>(text)?.ToDictionary(static item => item.Key, static item => item.Value.ValueKind switch
        {
            JsonValueKind.Null => null,
            JsonValueKind.String => item.Value.GetString(),
            JsonValueKind.True or JsonValueKind.False => item.Value.GetBoolean(),
            JsonValueKind.Number when item.Value.TryGetInt64(out var whole) => whole,
            JsonValueKind.Number => item.Value.GetDouble(),
            _ => (object?)item.Value.GetRawText(),
        });

    private void Send(string what, object? values)
    {
        if (DataDeletion.HasStarted)
        {
            return;
        }

        var line = $"{what} {JsonSerializer.Serialize(values)}";
        if (_file == null)
        {
            _waiting.Enqueue(line);
        }
        else
        {
            Write(line);
        }
    }

    private void Write(string line) => Guard.Run(() => File.AppendAllText(_file!, line + "\n"));
}
