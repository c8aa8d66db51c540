using System.Globalization;

namespace Quenza.Content.QLocalization;

/// <summary>
/// The Thai names of days and months. They replace the names provided by the operating system, which are not the same on all systems.
/// </summary>
internal static class ThaiNames
{
    private static readonly string[] Days = ["อาทิตย์", "จันทร์", "อังคาร", "พุธ", "พฤหัสบดี", "ศุกร์", "เสาร์"];
    private static readonly string[] AbbreviatedDays = ["อา.", "จ.", "อ.", "พ.", "พฤ.", "ศ.", "ส."];
    private static readonly string[] ShortestDays = ["อา", "จ", "อ", "พ", "พฤ", "ศ", "ส"];

    private static readonly string[] Months =
    [
        "มกราคม", "กุมภาพันธ์", "มีนาคม", "เมษายน", "พฤษภาคม", "มิถุนายน", "กรกฎาคม", "สิงหาคม", "กันยายน",
        "ตุลาคม", "พฤศจิกายน", "ธันวาคม", "",
    ];

    private static readonly string[] AbbreviatedMonths =
        ["ม.ค.", "ก.พ.", "มี.ค.", "เม.ย.", "พ.ค.", "มิ.ย.", "ก.ค.", "ส.ค.", "ก.ย.", "ต.ค.", "พ.ย.", "ธ.ค.", ""];

    /// <summary>
    /// Returns a copy of a Thai culture whose names of days and months are the same on all operating systems. Returns any other culture
    /// unchanged.
    /// </summary>
    public static CultureInfo ApplyTo(CultureInfo culture)
    {
        if (!culture.Name.Equals("th-TH", StringComparison.OrdinalIgnoreCase))
        {
            return culture;
        }

        var thaiCulture = (CultureInfo)culture.Clone();
        var format = thaiCulture.DateTimeFormat;
        format.DayNames = Days;
        format.AbbreviatedDayNames = AbbreviatedDays;
        format.ShortestDayNames = ShortestDays;
        format.MonthNames = Months;
        format.MonthGenitiveNames = Months;
        format.AbbreviatedMonthNames = AbbreviatedMonths;
        format.AbbreviatedMonthGenitiveNames = AbbreviatedMonths;
        return thaiCulture;
    }
}
