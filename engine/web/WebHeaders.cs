namespace Nexo;

/// <summary>Headers of messages for <see cref="WebGateway.Client"/>, which keeps them in two places.</summary>
public static class WebHeaders
{
    /// <summary>Adds a header wherever it belongs, with its value as it is.</summary>
    /// <exception cref="FormatException">It cannot be sent.</exception>
    public static void AddHeader(this HttpRequestMessage message, string name, string value)
    {
        // A line break would begin another header. Some headers describe the content; they go with an empty one where there is none.
        if (value.AsSpan().ContainsAny('\r', '\n', '\0')
            || (!message.Headers.TryAddWithoutValidation(name, value)
                && !(message.Content ??= new ByteArrayContent([])).Headers.TryAddWithoutValidation(name, value)))
        {
            throw new FormatException($"The header '{name}' cannot be sent.");
        }
    }
}
