using System.Text.Json;

namespace Backend;

/// <summary>A web service with its operations. All state must be stored in <see cref="BackendState.Records{T}"/>.</summary>
public abstract class Service(BackendState state)
{
    private readonly List<(string Method, string[] Path, Func<ServiceRequest, Response> Operation)> _operations = [];

    protected BackendState State => state;

    /// <summary>
    /// Whether the service receives only events. If so, it deletes old events, and responds without waiting for the disk, so a power
    /// failure can lose the latest events.
    /// </summary>
    internal virtual bool ReceivesOnlyEvents => false;

    /// <summary>
    /// The JSON options for reading request bodies. They define the naming convention of the members, such as camel case.
    /// </summary>
    protected abstract JsonSerializerOptions JsonOptions { get; }

    /// <summary>Creates the response to a rejected request, in the format that the clients of the service expect.</summary>
    public abstract Response CreateErrorResponse(ServiceException exception);

    /// <summary>
    /// Returns the ID of the player who sent a request, or null if it is unknown. Needed to simulate faults for a single player.
    /// </summary>
    public abstract string? FindPlayerId(Request request);

    /// <summary>Checks a request before its operation runs. Throws a <see cref="ServiceException"/> to reject the request.</summary>
    protected virtual void AuthorizeRequest(Request request)
    {
    }

    internal Response Handle(Request request, string path)
    {
        AuthorizeRequest(request);
        string[] segments = [.. path.Split('/').Select(Uri.UnescapeDataString)];
        foreach (var (method, pattern, operation) in _operations)
        {
            if (method == request.Method && MatchPath(pattern, segments) is { } pathValues)
            {
                return operation(new ServiceRequest(request, pathValues, JsonOptions));
            }
        }

        throw ServiceException.NotFound(path);
    }

    /// <summary>
    /// Adds an operation. The path is relative to the route, and a segment such as "{player}" is a placeholder for any text.
    /// </summary>
    protected void AddOperation(string method, string path, Func<ServiceRequest, Response> operation) =>
        _operations.Add((method, path.Split('/'), operation));

    /// <summary>Returns the values of the placeholders in a path pattern, or null if the path does not match the pattern.</summary>
    private static Dictionary<string, string>? MatchPath(string[] pattern, string[] segments)
    {
        if (pattern.Length != segments.Length)
        {
            return null;
        }

        var pathValues = new Dictionary<string, string>();
        for (var i = 0; i < segments.Length; i++)
        {
            if (pattern[i] is ['{', .. var name, '}'])
            {
                pathValues[name] = segments[i];
            }
            else if (pattern[i] != segments[i])
            {
                return null;
            }
        }

        return pathValues;
    }
}
