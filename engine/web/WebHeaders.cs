namespace Nexo;

/// <summary>Adds headers to requests for <see cref="WebDoor.Client"/>. The class library separates headers of the request from headers of its content.</summary>
public static class WebHeaders
{
    /// <summary>Adds a header to the request or to its content, without changing the value.</summary>
    /// <exception cref="FormatException">The name or the value of the header is invalid.</exception>
    public static void AddHeader(this HttpRequestMessage message, string name, string value)
    {
        // A line break would start another header. Headers that describe the content need one, so an empty content is added if there is none.
        if (value.AsSpan().ContainsAny('\r', '\n', '\0')
            || (!message.Headers.TryAddWithoutValidation(name, value)
                && !(message.Content ??= new ByteArrayContent([])).Headers.TryAddWithoutValidation(name, value)))
        {
            throw new FormatException($"The header '{name}' cannot be sent.");
        }
    }
}
