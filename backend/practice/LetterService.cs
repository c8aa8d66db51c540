/*
 * Answers GET on its root path with the letters that LetterBox.To selects for the "to" query
 * parameter.
 */
namespace Backend;

/// <summary>Returns the e-mails to one address or to all addresses.</summary>
internal sealed class LetterService : PracticeService
{
    public LetterService(World world)
        : base(world)
    {
        var box = new LetterBox(world);
        On("GET", "", call => Answer.Json(box.To(call.Query("to")).Select(Describe)));
    }

    /// <summary>
    /// Callers read these member names in the JSON, where Code appears as authCode.
    /// </summary>
    private static object Describe(Letter letter) => new
    {
        to = letter.To,
        subject = letter.Subject,
        text = letter.Text,
        authCode = letter.Code,
        link = letter.Link,
        sent = letter.Sent,
    };
}
