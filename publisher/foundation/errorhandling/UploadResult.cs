namespace Quenza.Core.Util;

/// <summary>The result of uploading measurements.</summary>
public class UploadResult
{
    public bool IsOk { get; set; }

    public string? Message { get; set; }
}

/// <summary>Uploads measurements.</summary>
public interface ISplunkKpiDataUploader
{
    UploadResult Upload(IList<IDictionary<string, object>> events);
}
