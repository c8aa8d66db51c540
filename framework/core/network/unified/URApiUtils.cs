using System.Globalization;
using System.Reflection;
using System.Text.RegularExpressions;
using Nexo;
using Vrelworks.Framework.Core.Network.Http;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Request;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Response;
using Vrelworks.Framework.Logging;

namespace Vrelworks.Framework.Core.Network.UnifiedRestApi.Utils;

/// <summary>Creates the URLs, headers and errors of requests.</summary>
public static partial class URApiUtils
{
    private static readonly Logger Logger = Logger.Factory.Create(typeof(URApiUtils));

    /// <summary>
    /// Returns the complete URL of a request, or null if the request has no property for a placeholder such as "${name}".
    /// </summary>
    public static string? InjectParametersToUrl<T>(T request, string urlString)
        where T : URBaseRequest
    {
        var filledUrl = FillPlaceholders(request, urlString);
        if (filledUrl == null)
        {
            Logger.Error("There are still some variables that should have been injected: " + SecretMask.MaskUrl(urlString));
            return null;
        }

        var url = new UriBuilder(filledUrl);
        foreach (var parameter in RequestParameter.GetAll(request.GetType()))
        {
            if (parameter.QueryNames.Length == 0)
            {
                continue;
            }

            var value = GetStringValueFromRequest(parameter.Property, request);
            if (value == null)
            {
                continue;
            }

            foreach (var name in parameter.QueryNames)
            {
                LogUrlParameter(name, urlString);
                url.AddQueryComponent(name, value);
            }
        }

        return url.ToFixedString();
    }

    /// <summary>Adds the headers that are defined by properties of the request.</summary>
    public static void SetHeaderParameters<T>(T request, IDictionary<string, string> headers)
        where T : URBaseRequest
    {
        foreach (var parameter in RequestParameter.GetAll(request.GetType()))
        {
            if (parameter.HeaderNames.Length == 0)
            {
                continue;
            }

            var value = GetStringValueFromRequest(parameter.Property, request);
            if (value == null)
            {
                continue;
            }

            foreach (var name in parameter.HeaderNames)
            {
                AppendHeaderParameter(headers, name, value);
            }
        }
    }

    /// <summary>Sets a header. An existing value is replaced, and a warning is logged.</summary>
    public static void AppendHeaderParameter(IDictionary<string, string> headers, string name, string value)
    {
        if (headers.TryGetValue(name, out var oldValue))
        {
            Logger.Warn(
                $"Header attribute '{name}' already in the header. Overwriting the value. "
                + $"(Old='{SecretMask.MaskValue(name, oldValue)}' New='{SecretMask.MaskValue(name, value)}')");
        }

        headers[name] = value;
    }

    /// <summary>Returns the value of a property or field of the request as a string.</summary>
    public static string? GetStringValueFromRequest<T>(MemberInfo? member, T request)
        where T : URBaseRequest
    {
        var value = member switch
        {
            PropertyInfo property => property.GetValue(request),
            FieldInfo field => field.GetValue(request),
            _ => null,
        };
        return value == null ? null : Convert.ToString(value, CultureInfo.InvariantCulture);
    }

    /// <summary>Returns the error of a request, or null if the request succeeded.</summary>
    public static URErrorResponse? ParseErrorResponse(URBaseRequest request, HttpError httpError, string? message) =>
        httpError == HttpError.None ? null : new URErrorResponse(request, httpError, message);

    public static URErrorResponse CreateGenericResponseParseError(URBaseRequest request, string? message = null) =>
        new(request, HttpError.Unknown, message ?? "Cannot parse error response");

    [GeneratedRegex(@"\$\{([^{}]+)\}")]
    private static partial Regex PlaceholderRegex();

    /// <summary>Replaces the placeholders in a URL, or returns null if the request has no property for one of them.</summary>
    /// <remarks>
    /// All placeholders are replaced in one pass, so that a value which looks like a placeholder stays unchanged. A placeholder that
    /// follows another "$", as in "$${name}", is optional. It stays in the URL if the request has no property for it.
    /// </remarks>
    private static string? FillPlaceholders(URBaseRequest request, string url)
    {
        var parameters = RequestParameter.GetAll(request.GetType());
        var isComplete = true;
        var filledUrl = PlaceholderRegex().Replace(url, placeholder =>
        {
            var name = placeholder.Groups[1].Value;
            var parameter = Array.Find(parameters, candidate => candidate.UrlPlaceholders.Contains(name));
            if (parameter == null)
            {
                var isOptional = placeholder.Index > 0 && url[placeholder.Index - 1] == '$';
                isComplete &= isOptional;
                return placeholder.Value;
            }

            LogUrlParameter(name, url);
            return GetStringValueFromRequest(parameter.Property, request)?.ToPathValue() ?? "";
        });
        return isComplete ? filledUrl : null;
    }

    private static void LogUrlParameter(string name, string url) => Logger.Debug("Adding URL '{0}' parameter to url: {1}", name, url);
}
