using System.Text.Json;

namespace Backend;

/// <summary>A web service: a few operations below one path. Its state belongs into <see cref="BackendState.Records{T}"/>.</summary>
public abstract class Service(BackendState world)
{
    private readonly List<(string Method, string[] Path, Func<ServiceRequest, Response> Work)> _operations = [];

    protected BackendState World => world;

    /// <summary>Whether it takes nothing but events, of which the last may get lost with the power, and old ones are removed.</summary>
    internal virtual bool OnlyTakesEvents => false;

    /// <summary>How the members of bodies are named.</summary>
    protected abstract JsonSerializerOptions Form { get; }

    /// <summary>How this family of services says no.</summary>
    public abstract Response Refuse(ServiceException refusal);

    /// <summary>Whose request that is, as far as it can be told; faults can be meant for one player.</summary>
    public abstract string? OwnerOf(Request request);

    /// <summary>Refuses what no operation should see.</summary>
    protected virtual void Admit(Request request)
    {
    }

    internal Response Handle(Request request, string path)
    {
        Admit(request);
        string[] parts = [.. path.Split('/').Select(Uri.UnescapeDataString)];
        foreach (var (method, pattern, work) in _operations)
        {
            if (method == request.Method && Match(pattern, parts) is { } named)
            {
                return work(new ServiceRequest(request, named, Form));
            }
        }

        throw ServiceException.Unknown(path);
    }

    /// <summary>Adds an operation. The path is what follows that of the route; a part such as "{player}" takes any text.</summary>
    protected void On(string method, string path, Func<ServiceRequest, Response> work) => _operations.Add((method, path.Split('/'), work));

    private static Dictionary<string, string>? Match(string[] pattern, string[] parts)
    {
        if (pattern.Length != parts.Length)
        {
            return null;
        }

        var named = new Dictionary<string, string>();
        for (var i = 0; i < parts.Length; i++)
        {
            if (pattern[i] is ['{', .. var name, '}'])
            {
                named[name] = parts[i];
            }
            else if (pattern[i] != parts[i])
            {
                return null;
            }
        }

        return named;
    }
}
