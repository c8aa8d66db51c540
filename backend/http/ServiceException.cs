namespace Backend;

/// <summary>
/// Ends an operation and takes back what it did. Each family of services tells it in its own way: the publisher's gateway by the
/// category, the studio by the code.
/// </summary>
public sealed class ServiceException(int status, string category, int code, string message) : Exception(message)
{
    public int Status => status;

    public string Category => category;

    public int Code => code;

    public static ServiceException Malformed(string message) => new(400, "zav.request.malformed", 10006, message);

    public static ServiceException Unknown(string path) => new(404, "zav.malformedpath", 10001, $"There is nothing at '{path}'.");

    public static ServiceException Expired() => new(403, "zav.auth.expired", 10006, "The session has expired.");
}
