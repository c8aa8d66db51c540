using System.Text;
using Nexo;
using Quenza.Core.Net;

namespace Quenza.Qdk.Services.Common;

public partial class ServiceClient
{
    /// <summary>A request as a curl command that developers can run to repeat it. Secrets are masked.</summary>
    public readonly struct CurlCall(WebRequestBase request, string? jsonStr, bool includeCurlRuntime = true)
    {
        /// <summary>Returns the request as a curl command, quoted for the operating system's shell.</summary>
        public override string ToString()
        {
            var quote = OperatingSystem.IsWindows() ? '"' : '\'';
            var text = new StringBuilder(includeCurlRuntime ? "curl " : "");
            text.Append("-i -X ").Append(request.Method.ToString().ToUpperInvariant());
            foreach (var (name, value) in request.Headers)
            {
                text.Append(" -H ").Append(quote).Append(name).Append(':').Append(SecretMask.MaskValue(name, value)).Append(quote);
            }

            if (jsonStr != null)
            {
                var body = SecretMask.MaskJson(jsonStr);
                var escapedBody = quote == '"' ? body.Replace("\"", "\\\"", StringComparison.Ordinal) : body;
                text.Append(" -d ").Append(quote).Append(escapedBody).Append(quote);
            }

            return text.Append(' ').Append(SecretMask.MaskUrl(request.Url)).ToString();
        }
    }
}
