namespace Quenza.Core.Util;

/// <summary>How an upload of measurements ended.</summary>
public class UploadResult
{
    public bool IsOk { get; set; }

    public string? Message { get; set; }
}

/// <summary>Uploads measured values.</summary>
public interface ISplunkKpiDataUploader
{
    UploadResult Upload(IList<IDictionary<string, object>> events);
}
