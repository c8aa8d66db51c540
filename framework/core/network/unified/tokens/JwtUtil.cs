using System.Diagnostics.CodeAnalysis;
using System.Text;
using Nexo;
using Vrelworks.Framework.Logging;

namespace Vrelworks.Framework.Core.Network.UnifiedRestApi.Jwt;

/// <summary>Reads the claims of a JSON Web Token. The signature is not checked, because only servers can verify it.</summary>
public static class JwtUtil
{
    private static readonly Logger Logger = Logger.Factory.Create(typeof(JwtUtil));

    public static bool TryDecode(string? token, out string jsonOutput)
    {
        jsonOutput = "";
        try
        {
            if (token!.Split('.') is [_, var payload, _])
            {
                jsonOutput = Base64UrlDecode(payload);
                return true;
            }

            Logger.Error("Invalid JWT token.");
        }
        catch (Exception e)
        {
            Logger.Error("JWT decode has failed with an exception: " + e.Message, e);
        }

        return false;
    }

    public static bool TryDecode<T>(string? token, [MaybeNullWhen(false)] out T output)
    {
        output = default;
        if (!TryDecode(token, out var json))
        {
            return false;
        }

        try
        {
            output = RecordJson.Read<T>(json) ?? throw new FormatException("The token has no claims.");
            return true;
        }
        catch (Exception e)
        {
            Logger.Error("JSON deserialization has failed with an exception: " + e.Message, e);
            return false;
        }
    }

    public static string Base64UrlDecode(string input)
    {
        var padding = (input.Length % 4) switch
        {
            0 => "",
            2 => "==",
            3 => "=",
            _ => throw new ArgumentException("Base64Url string is not valid."),
        };
        var base64 = input.Replace('-', '+').Replace('_', '/') + padding;
        return Encoding.UTF8.GetString(Convert.FromBase64String(base64));
    }
}
