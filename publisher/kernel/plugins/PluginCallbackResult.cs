using Quenza.Core.ErrorHandling;
using Quenza.Core.JsonUtil;
using Quenza.Core.QLogger;

namespace Quenza.Core.NexoUtil;

/// <summary>What a native plug-in answered: data, an error, or both, each any JSON value.</summary>
public class PluginCallbackResult
{
    private readonly object? _data;
    private readonly object? _error;

    public PluginCallbackResult(string callbackId, object? data, object? error)
    {
        if (Preconditions.NotNullOrEmpty(callbackId))
        {
            CallbackId = callbackId;
            _data = data;
            _error = error;
        }
    }

    public string? CallbackId { get; set; }

    public string? DataAsString => _data as string;

    public IDictionary<string, object?>? DataAsDictionary => _data as IDictionary<string, object?>;

    public IList<object?>? DataAsList => _data as IList<object?>;

    public string? ErrorAsString => _error as string;

    public IDictionary<string, object?>? ErrorAsDictionary => _error as IDictionary<string, object?>;

    public IList<object?>? ErrorAsList => _error as IList<object?>;

    public bool HasError => _error != null;

    /// <summary>The id, and data and error where they are texts; none without data.</summary>
    public string? AsJsonString
    {
        get
        {
            if (!Preconditions.NotNull(_data))
            {
                return null;
            }

            try
            {
                return Json.Serialize(new Dictionary<string, object?>
                {
                    ["callbackId"] = CallbackId,
                    ["data"] = DataAsString,
                    ["error"] = ErrorAsString,
                });
            }
            catch (Exception e)
            {
                Log<PluginCallbackBridge>.Error(e, "PluginCallbackResult AsJsonString serialize failed");
                return "";
            }
        }
    }

    public override string? ToString() => AsJsonString;
}
