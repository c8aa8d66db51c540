namespace Backend;

/// <summary>Thrown by services to reject a request. The changes that the request has made are rolled back.</summary>
/// <remarks>The publisher's gateway reports the category to the client, and the studio's services report the code.</remarks>
public sealed class ServiceException(int status, string category, int code, string message) : Exception(message)
{
    /// <summary>The error code for requests that are malformed or not allowed.</summary>
    public const int InvalidRequestCode = 10006;

    public int Status => status;

    public string Category => category;

    public int Code => code;

    public static ServiceException Malformed(string message) => new(400, "zav.request.malformed", InvalidRequestCode, message);

    /// <summary>
    /// Creates the error for a client that may not access the requested data. The category is part of the gateway's error responses.
    /// </summary>
    public static ServiceException AccessDenied(string category, string message) => new(403, category, InvalidRequestCode, message);

    /// <summary>Creates the error for a client that may not access the requested data.</summary>
    public static ServiceException AccessDenied(string message) => AccessDenied("", message);

    /// <summary>
    /// Creates an error with an HTTP status and a message, for services whose clients do not expect a category or an error code.
    /// </summary>
    public static ServiceException WithoutErrorCode(int status, string message) => new(status, "", 0, message);

    public static ServiceException NotFound(string path) => new(404, "zav.malformedpath", 10001, $"'{path}' does not exist.");

    public static ServiceException SessionExpired() => new(403, "zav.auth.expired", InvalidRequestCode, "The session has expired.");
}
