using System.Globalization;
using System.Reflection;
using System.Text.RegularExpressions;
using Nexo;
using Vrelworks.Framework.Core.Network.Http;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Request;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Response;
using Vrelworks.Framework.Logging;

namespace Vrelworks.Framework.Core.Network.UnifiedRestApi.Utils;

/// <summary>Turns requests into addresses and headers, and failures into error records.</summary>
public static partial class URApiUtils
{
    private static readonly Logger Logger = Logger.Factory.Create(typeof(URApiUtils));

    /// <summary>The whole address of a request, or null when a place "${name}" of it has no property.</summary>
    public static string? InjectParametersToUrl<T>(T request, string urlString)
        where T : URBaseRequest
    {
        if (FillPlaces(request, urlString) is not { } filled)
        {
            Logger.Error("There are still some variables that should have been injected: " + SecretMask.MaskUrl(urlString));
            return null;
        }

        var url = new UriBuilder(filled);
        foreach (var parameter in RequestParameter.Of(request.GetType()))
        {
            if (parameter.Queries.Length > 0 && GetStringValueFromRequest(parameter.Property, request) is { } value)
            {
                foreach (var name in parameter.Queries)
                {
                    LogParameter(name, urlString);
                    url.AddQueryComponent(name, value);
                }
            }
        }

        return url.ToFixedString();
    }

    /// <summary>Adds the headers that properties of the request stand for.</summary>
    public static void SetHeaderParameters<T>(T request, IDictionary<string, string> headers)
        where T : URBaseRequest
    {
        foreach (var parameter in RequestParameter.Of(request.GetType()))
        {
            if (parameter.Headers.Length > 0 && GetStringValueFromRequest(parameter.Property, request) is { } value)
            {
                foreach (var name in parameter.Headers)
                {
                    AppendHeaderParameter(headers, name, value);
                }
            }
        }
    }

    /// <summary>Sets a header; one that is there already is replaced, and the log tells it.</summary>
    public static void AppendHeaderParameter(IDictionary<string, string> headers, string name, string value)
    {
        if (headers.TryGetValue(name, out var old))
        {
            Logger.Warn(
                $"Header attribute '{name}' already in the header. Overwriting the value. "
                + $"(Old='{SecretMask.MaskValue(name, old)}' New='{SecretMask.MaskValue(name, value)}')");
        }

        headers[name] = value;
    }

    /// <summary>The text of a property or field of the request.</summary>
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

    /// <summary>Null when nothing failed.</summary>
    public static URErrorResponse? ParseErrorResponse(URBaseRequest request, HttpError httpError, string? message) =>
        httpError == HttpError.None ? null : new URErrorResponse(request, httpError, message);

    public static URErrorResponse CreateGenericResponseParseError(URBaseRequest request, string? message = null) =>
        new(request, HttpError.Unknown, message ?? "Cannot parse error response");

    [GeneratedRegex(@"\$\{([^{}]+)\}")]
    private static partial Regex Place();

    /// <summary>Fills all places at once, so that a value which looks like one stays as it is. A place behind another "$" may stay empty.</summary>
    private static string? FillPlaces(URBaseRequest request, string url)
    {
        var isWhole = true;
        var filled = Place().Replace(url, place =>
        {
            var name = place.Groups[1].Value;
            if (Array.Find(RequestParameter.Of(request.GetType()), p => p.Places.Contains(name)) is not { } parameter)
            {
                isWhole &= place.Index > 0 && url[place.Index - 1] == '$';
                return place.Value;
            }

            LogParameter(name, url);
            return GetStringValueFromRequest(parameter.Property, request)?.ToPathValue() ?? "";
        });
        return isWhole ? filled : null;
    }

    private static void LogParameter(string name, string url) => Logger.Debug("Adding URL '{0}' parameter to url: {1}", name, url);
}
