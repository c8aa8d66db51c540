using Newtonsoft.Json;
using Nexo;

namespace Vrelworks.Framework.Core.Infra;

/// <summary>Provides keys, tokens and shared secrets from the data file "secrets".</summary>
/// <remarks>
/// Each secret can be overridden by an environment variable, for example "encrypted-file-key" by ORCHADO_ENCRYPTED_FILE_KEY.
/// </remarks>
public static class Secrets
{
    private static Dictionary<string, string>? _fileSecrets;

    static Secrets() => StaticState.OnReset(static () => _fileSecrets = null);

    /// <summary>
    /// Returns a secret from its environment variable, or from the data file "secrets" if the variable is not set. Throws if the secret is
    /// missing.
    /// </summary>
    public static string Get(string name)
    {
        var variable = "ORCHADO_" + name.ToUpperInvariant().Replace('-', '_');
        var environmentValue = System.Environment.GetEnvironmentVariable(variable);
        if (!string.IsNullOrEmpty(environmentValue))
        {
            return environmentValue;
        }

        // If the file is missing, each call looks for it again.
        _fileSecrets ??= ReadFile();
        return _fileSecrets?.GetValueOrDefault(name)
            ?? throw new InvalidOperationException($"The secret '{name}' is missing: set {variable} or add it to the data file 'secrets'.");
    }

    private static Dictionary<string, string>? ReadFile()
    {
        var json = Resources.ReadText("Data/secrets");
        return json == null ? null : JsonConvert.DeserializeObject<Dictionary<string, string>>(json);
    }
}
