namespace Quenza.Core.Util;

/// <summary>The result of uploading key performance indicators (KPIs).</summary>
public class UploadResult
{
    public bool IsOk { get; set; }

    public string? Message { get; set; }
}

/// <summary>Uploads key performance indicators (KPIs).</summary>
public interface ISplunkKpiDataUploader
{
    UploadResult Upload(IList<IDictionary<string, object>> events);
}
