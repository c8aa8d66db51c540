using System.Text;
using System.Text.Encodings.Web;
using System.Text.Json;

namespace Nexo;

/// <summary>
/// Hides credentials in text that is logged or displayed. They are recognised by the names of JSON members, headers, query parameters and
/// form fields.
/// </summary>
public static class SecretMask
{
    /// <summary>The text that replaces a credential.</summary>
    public const string Mask = "[Redacted]";

    // Case, "_" and "-" are ignored. "code" is not in the list, because it contains error codes.
    private static readonly HashSet<string> Names = new(StringComparer.OrdinalIgnoreCase)
    {
        "accesstoken", "alternateusertoken.facebooktoken", "alternateusertoken.kbxtoken", "alternateusertoken.qlivetoken", "authcode",
        "authorization", "authtoken", "captchatoken", "cookie", "emailpassword", "emailtoken", "idtoken", "installcredentials",
        "integrationauthtoken", "keydevicetoken", "linkingcode", "logincredentials", "matchedpassword", "mediatorconfig", "password", "pin",
        "playerpin", "preauthtoken", "qistoken", "refreshtoken", "sdkkey", "secret", "sessionid", "setcookie", "ssotoken", "token",
        "tokenstring", "user.authinfo",
    };

    public static bool IsSecret(string name)
    {
        var normalizedName = name.Replace("_", "", StringComparison.Ordinal).Replace("-", "", StringComparison.Ordinal);
        return Names.Contains(normalizedName);
    }

    /// <summary>Returns the value of a header or field, or <see cref="Mask"/> if the name belongs to a credential.</summary>
    public static string MaskValue(string name, string value) => IsSecret(name) ? Mask : value;

    /// <summary>Hides the credentials in the query of a URL.</summary>
    public static string MaskUrl(string url)
    {
        var queryStart = url.IndexOf('?', StringComparison.Ordinal) + 1;
        return queryStart == 0 ? url : url[..queryStart] + MaskForm(url[queryStart..]);
    }

    /// <summary>Hides the credentials in the fields of a form.</summary>
    public static string MaskForm(string fields) => string.Join('&', fields.Split('&').Select(MaskField));

    /// <summary>Hides the credentials in JSON, including nested objects and members that contain JSON as a string.</summary>
    /// <returns>The JSON up to the first syntax error, where it ends with "…". The rest is otherwise unchanged.</returns>
    public static string MaskJson(string json) => MaskJson(Encoding.UTF8.GetBytes(json));

    /// <inheritdoc cref="MaskJson(string)"/>
    public static string MaskJson(ReadOnlySpan<byte> json)
    {
        var text = new StringBuilder(json.Length);
        var reader = new Utf8JsonReader(json);
        var copiedLength = 0;
        var parsedLength = 0;
        try
        {
            while (reader.Read())
            {
                if (reader.TokenType == JsonTokenType.PropertyName && IsSecret(reader.GetString()!))
                {
                    text.Append(Encoding.UTF8.GetString(json[copiedLength..(int)reader.BytesConsumed])).Append('"').Append(Mask).Append('"');

                    // If the JSON ends within the secret value, no part of that value may be copied.
                    copiedLength = json.Length;
                    reader.Read();
                    reader.Skip();
                    copiedLength = (int)reader.BytesConsumed;
                }
                else if (reader.TokenType == JsonTokenType.String && IsNestedJson(reader.ValueSpan))
                {
                    var nestedJson = JsonEncodedText.Encode(MaskJson(reader.GetString()!), JavaScriptEncoder.UnsafeRelaxedJsonEscaping);
                    text.Append(Encoding.UTF8.GetString(json[copiedLength..(int)reader.TokenStartIndex]));
                    text.Append('"').Append(nestedJson).Append('"');
                    copiedLength = (int)reader.BytesConsumed;
                }

                parsedLength = (int)reader.BytesConsumed;
            }

            return text.Append(Encoding.UTF8.GetString(json[copiedLength..])).ToString();
        }
        catch (Exception e) when (e is JsonException or InvalidOperationException)
        {
            // The text after the last valid token is omitted, because it may contain a part of a secret.
            return text.Append(Encoding.UTF8.GetString(json[Math.Min(copiedLength, parsedLength)..parsedLength])).Append('…').ToString();
        }
    }

    private static bool IsNestedJson(ReadOnlySpan<byte> text) => text.StartsWith("{"u8) || text.StartsWith("[{"u8);

    private static string MaskField(string field)
    {
        var nameLength = field.IndexOf('=', StringComparison.Ordinal);
        var isSecret = nameLength > 0 && IsSecret(field[..nameLength]);
        return isSecret ? field[..(nameLength + 1)] + Mask : field;
    }
}
