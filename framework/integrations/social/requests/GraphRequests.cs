using Nexo;
using Outside;

namespace Vrelworks.Framework.Services.Facebook;

/// <summary>Sends requests to the social network and validates the JSON in its responses.</summary>
internal static class GraphRequests
{
    private const string InvalidResponseMessage = "The response of the social network does not have the expected format.";

    /// <summary>Requests one record. Calls exactly one of the two callbacks.</summary>
    /// <param name="read">Creates the result from the record and its JSON text, or returns null if the record is incomplete.</param>
    public static void Get<TRecord, TResult>(
        string path, Func<TRecord, string, TResult?> read, Action<TResult>? onSuccess, Action<string>? onFailure)
        where TRecord : class
        where TResult : class
    {
        PlatformServices.SocialNetwork.CallApi(HttpMethod.Get, path, null, response =>
        {
            if (!string.IsNullOrEmpty(response.Error))
            {
                onFailure?.Invoke(response.Error);
                return;
            }

            var result = ReadRecord(response.Raw ?? "", read);
            if (result == null)
            {
                onFailure?.Invoke(InvalidResponseMessage);
                return;
            }

            onSuccess?.Invoke(result);
        });
    }

    /// <summary>Requests a list. The request fails if any of the entries is invalid.</summary>
    public static void GetList<TRecord, TResult>(
        string path, Func<TRecord, TResult?> read, Action<TResult[]>? onSuccess, Action<string>? onFailure)
        where TRecord : class
        where TResult : class
    {
        Get<GraphList<TRecord>, TResult[]>(path, ReadEntries, onSuccess, onFailure);

        TResult[]? ReadEntries(GraphList<TRecord> list, string json)
        {
            if (list.Data == null)
            {
                return null;
            }

            var results = new List<TResult>();
            foreach (var entry in list.Data)
            {
                var result = entry == null ? null : read(entry);
                if (result == null)
                {
                    return null;
                }

                results.Add(result);
            }

            return [.. results];
        }
    }

    /// <summary>Reads a record from JSON and converts it. Returns null if the JSON is invalid or the record is incomplete.</summary>
    public static TResult? ReadRecord<TRecord, TResult>(string raw, Func<TRecord, string, TResult?> read)
        where TRecord : class
        where TResult : class
    {
        try
        {
            return RecordJson.Read<TRecord>(raw) is { } record ? read(record, raw) : null;
        }
        catch (JsonFormatException)
        {
            return null;
        }
    }
}

internal sealed class GraphList<T>
    where T : class
{
    public List<T?>? Data { get; set; }
}

internal sealed class GraphPerson
{
    public string? Id { get; set; }

    public string? Name { get; set; }

    /// <summary>Converts the record to a user, or returns null if it has no ID.</summary>
    public FBUser? ToUser(string? raw = null) => string.IsNullOrEmpty(Id) ? null : new FBUser { Id = Id, Name = Name, RawData = raw };
}
