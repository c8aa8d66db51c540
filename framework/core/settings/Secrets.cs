using Newtonsoft.Json;
using Nexo;

namespace Vrelworks.Framework.Core.Infra;

/// <summary>
/// Keys, tokens and shared secrets. They stand in the data file "secrets"; an environment variable replaces each:
/// "encrypted-file-key" is ORCHADO_ENCRYPTED_FILE_KEY.
/// </summary>
public static class Secrets
{
    private static Dictionary<string, string>? _stored;

    static Secrets() => ProcessState.OnReset(static () => _stored = null);

    public static string Get(string name)
    {
        var variable = "ORCHADO_" + name.ToUpperInvariant().Replace('-', '_');
        if (System.Environment.GetEnvironmentVariable(variable) is { Length: > 0 } replaced)
        {
            return replaced;
        }

        // While the file is missing, it is looked for each time.
        _stored ??= Resources.ReadText("Data/secrets") is { } text ? JsonConvert.DeserializeObject<Dictionary<string, string>>(text) : null;
        return _stored?.GetValueOrDefault(name)
            ?? throw new InvalidOperationException($"The secret '{name}' is missing: set {variable} or add it to the data file 'secrets'.");
    }
}
