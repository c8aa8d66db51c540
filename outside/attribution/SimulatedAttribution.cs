using System.Globalization;
using System.Text.Json;
using Nexo;

namespace Outside.Attribution;

/// <summary>Simulates an attribution service, which always reports that no advertisement led to the installation.</summary>
/// <remarks>
/// The data that a real service would send is written to "attribution.txt" in the data folder. Each run starts a new file. Calls before
/// <see cref="Start"/> are queued.
/// </remarks>
public sealed class SimulatedAttribution : IAttributionSdk
{
    private const string IdKey = "practice_attribution_id";
    private const int FramesUntilIdIsKnown = 20;
    private readonly Queue<string> _pendingLines = [];
    private IAttributionReceiver? _receiver;
    private string? _file;
    private int _startFrame = -1;

    public void Initialize(string developerKey, string? appId, IAttributionReceiver receiver) => _receiver = receiver;

    public void SetCustomerUserId(string? id) => RecordCall("customer", id);

    public void Start()
    {
        if (_startFrame >= 0)
        {
            return;
        }

        _startFrame = Time.Frame;
        _file = Path.Combine(GameLoop.Host.DataFolder, "attribution.txt");
        File.WriteAllText(_file, "");
        while (_pendingLines.TryDequeue(out var line))
        {
            AppendLine(line);
        }

        // The service reports its result on a background thread.
        var receiver = _receiver;
        Task.Run(() => receiver?.onConversionDataSuccess("""{"af_status":"Organic","is_first_launch":true,"campaign":null}"""));
    }

    public void SendEvent(string name, IReadOnlyDictionary<string, string?>? values) => RecordCall(name, values);

    public string GetId()
    {
        // A real service also needs some time to determine the ID.
        if (_startFrame < 0 || Time.Frame < _startFrame + FramesUntilIdIsKnown)
        {
            return "";
        }

        if (!Preferences.Has(IdKey))
        {
            var installationTime = Clock.UtcNow.Ticks / TimeSpan.TicksPerMillisecond;
            Preferences.SetText(IdKey, string.Create(CultureInfo.InvariantCulture, $"{installationTime}-{Guid.NewGuid():N}"));
            Preferences.SaveSoon();
        }

        return Preferences.GetText(IdKey) ?? "";
    }

    public void SetSharingFilterForPartners(params string[] partners) => RecordCall("sharing filter", partners);

    public void SetConsent(AttributionConsent consent) => RecordCall("consent", consent);

    public IReadOnlyDictionary<string, object?>? ParseResult(string text)
    {
        var values = JsonSerializer.Deserialize<Dictionary<string, JsonElement>>(text);
        return values?.ToDictionary(static item => item.Key, static item => ConvertValue(item.Value));
    }

    private static object? ConvertValue(JsonElement element) => element.ValueKind switch
    {
        JsonValueKind.Null => null,
        JsonValueKind.String => element.GetString(),
        JsonValueKind.True or JsonValueKind.False => element.GetBoolean(),
        JsonValueKind.Number when element.TryGetInt64(out var integer) => integer,
        JsonValueKind.Number => element.GetDouble(),
        _ => element.GetRawText(),
    };

    private void RecordCall(string kind, object? values)
    {
        // Nothing about the player may be written after they have requested the deletion of their data.
        if (DataDeletion.HasStarted)
        {
            return;
        }

        var line = $"{kind} {JsonSerializer.Serialize(values)}";
        if (_file == null)
        {
            _pendingLines.Enqueue(line);
        }
        else
        {
            AppendLine(line);
        }
    }

    private void AppendLine(string line) => SafeInvoker.Run(() => File.AppendAllText(_file!, line + "\n"));
}
