using Quenza.Core.ErrorHandling;
using Quenza.Core.JsonUtil;
using Quenza.Core.QLogger;

namespace Quenza.Core.NexoUtil;

/// <summary>The result of a call to a native plug-in: data, an error, or both. Each can be any JSON value.</summary>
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

    /// <summary>
    /// The callback ID, data and error as a JSON object, or null if there is no data. Data and errors that are not strings become null.
    /// </summary>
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
