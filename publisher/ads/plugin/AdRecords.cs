using Nexo;

namespace Quenza.Ads;

/// <summary>Converts JSON messages from the plug-in to objects.</summary>
internal static class AdJson
{
    /// <exception cref="JsonFormatException">The text has an unexpected format.</exception>
    public static T? Read<T>(string? text)
        where T : class => text == null ? null : RecordJson.Read<T>(text);

    /// <summary>Converts JSON to an object. Returns null if the text is null or invalid, and logs invalid text.</summary>
    public static T? ReadOrNull<T>(string? text)
        where T : class
    {
        try
        {
            return Read<T>(text);
        }
        catch (JsonFormatException e)
        {
            AdLogger.Warning(e.Message);
            return null;
        }
    }
}

/// <summary>The slot, creative, network and revenue of a loaded ad.</summary>
public class LoadedAdDetails
{
    public string? SlotName;
    public string? SlotType;
    public string? CreativeType;
    public int LineItemId;
    public int CreativeId;
    public string? ProviderId;
    public string? Network;
    public string? AdGroupId;
    public string? AdUnitId;
    public double Revenue;
    public string? CurrencyType;

    public static LoadedAdDetails? CreateFromJson(string? text) => AdJson.Read<LoadedAdDetails>(text);

    /// <summary>Returns whether all fields are null or 0.</summary>
    public bool IsNull()
    {
        var hasText = (SlotName ?? SlotType ?? CreativeType ?? ProviderId ?? Network ?? AdGroupId ?? AdUnitId ?? CurrencyType) != null;
        var hasNumber = LineItemId != 0 || CreativeId != 0 || Revenue != 0;
        return !hasText && !hasNumber;
    }

    public override string ToString() => RecordJson.Write(this);
}

/// <summary>The reason why an ad could not be loaded or displayed, with the responses from the ad networks.</summary>
public class AdLifeCycleCallbackDetails
{
    public string? ErrorCode;
    public string? ErrorMessage;
    public List<NetworkResponse>? NetworkResponses;

    public static AdLifeCycleCallbackDetails? CreateFromJson(string? text)
    {
        var details = AdJson.Read<AdLifeCycleCallbackDetails>(text);
        details?.ReplaceEmptyValuesWithNull();
        return details;
    }

    public bool IsNull() => string.IsNullOrEmpty(ErrorCode) && string.IsNullOrEmpty(ErrorMessage) && NetworkResponses is not { Count: > 0 };

    public override string ToString()
    {
        var fields = new Dictionary<string, object>();
        var responses = NetworkResponses is { Count: > 0 } ? NetworkResponses.ConvertAll(static response => response?.GetFields()) : null;
        AddIfSet("ErrorCode", Utils.EmptyStringToNull(ErrorCode));
        AddIfSet("ErrorMessage", Utils.EmptyStringToNull(ErrorMessage));
        AddIfSet("NetworkResponses", responses);
        return RecordJson.Write(fields);

        void AddIfSet(string name, object? value)
        {
            if (value != null)
            {
                fields.Add(name, value);
            }
        }
    }

    private void ReplaceEmptyValuesWithNull()
    {
        ErrorCode = Utils.EmptyStringToNull(ErrorCode);
        ErrorMessage = Utils.EmptyStringToNull(ErrorMessage);
        NetworkResponses = NetworkResponses is { Count: > 0 } ? NetworkResponses : null;
    }
}

/// <summary>The response of one ad network to the plug-in.</summary>
public class NetworkResponse
{
    public string? NetworkName;
    public string? LoadState;
    public string? Credentials;

    /// <summary>The response time in milliseconds, or -1 if it is unknown.</summary>
    public long Latency = -1;
    public string? ErrorMessage;

    public static NetworkResponse? CreateFromJson(string? text) => string.IsNullOrEmpty(text) ? null : AdJson.Read<NetworkResponse>(text);

    public override string ToString() => RecordJson.Write(GetFields());

    /// <summary>Returns the names and values of all fields that are set.</summary>
    internal Dictionary<string, object> GetFields()
    {
        var fields = new Dictionary<string, object>();
        AddIfSet("NetworkName", NetworkName);
        AddIfSet("LoadState", LoadState);
        AddIfSet("Credentials", Credentials);
        if (Latency >= 0)
        {
            fields.Add("Latency", Latency);
        }

        AddIfSet("ErrorMessage", ErrorMessage);
        return fields;

        void AddIfSet(string name, string? value)
        {
            if (!string.IsNullOrEmpty(value))
            {
                fields.Add(name, value);
            }
        }
    }
}
