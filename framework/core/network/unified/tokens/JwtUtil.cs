using System.Diagnostics.CodeAnalysis;
using System.Text;
using Nexo;
using Vrelworks.Framework.Logging;

namespace Vrelworks.Framework.Core.Network.UnifiedRestApi.Jwt;

/// <summary>Reads the claims of a JSON Web Token. The signature is not checked, because only servers can verify it.</summary>
public static class JwtUtil
{
    private static readonly Logger Logger = Logger.Factory.Create(typeof(JwtUtil));

    /// <summary>Reads the payload of a token without verifying the token's signature. Returns false if the token is malformed.</summary>
    /// <param name="jsonOutput">The payload as JSON.</param>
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

    /// <summary>Reads the payload of a token without verifying the token's signature. Returns false if the token is malformed.</summary>
    public static bool TryDecode<T>(string? token, [MaybeNullWhen(false)] out T output)
    {
        output = default;
        if (!TryDecode(token, out var json))
        {
            return false;
        }

        try
        {
            output = RecordJson.Read<T>(json);
            if (output != null)
            {
                return true;
            }

            Logger.Error("JSON deserialization has failed, because the token has no claims.");
            return false;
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
