using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Stores values that developers have entered or services have returned, and suggests them as input for later calls.</summary>
internal sealed class ValueHistory
{
    private readonly Dictionary<string, string> _values = new(StringComparer.OrdinalIgnoreCase);

    /// <param name="path">
    /// The path of the value: type and member, such as "InstallCredentials.Secret", or only the name of a parameter.
    /// </param>
    public static bool IsSecret(string path) => SecretMask.IsSecret(GetName(GetSourcePath(path)));

    /// <summary>Returns the stored value for a field, or else an example value. Returns null if there is neither.</summary>
    public string? Find(string path)
    {
        var storedValue = _values.GetValueOrDefault(GetSourcePath(path)) ?? _values.GetValueOrDefault(path);
        return storedValue ?? CallableServices.Examples.GetValueOrDefault(GetName(path));
    }

    public void Store(string path, string text) => _values[path] = text;

    /// <summary>
    /// Returns the path at which the value for a parameter is stored. If an earlier result provides the value, this is the path of that
    /// result. Otherwise, it is the parameter's own path.
    /// </summary>
    private static string GetSourcePath(string path) => CallableServices.ResultSources.GetValueOrDefault(GetName(path), path);

    private static string GetName(string path) => path[(path.LastIndexOf('.') + 1)..];
}
