/*
 * Draws the column of dots beside a carousel and lights the one for the current page.
 * ScrollPaginationBehaviour keeps the dots and numbers them from 0; ScrollPagination holds their
 * toggles in the same order and switches one on when the carousel announces a jump. The lit
 * picture doesn't depend on the toggles: ActivatePage sets it. InitScroll empties the list of
 * toggles, so it has to come before the first AddPage.
 */
#include "lobby/promotion/scroll_pagination.h"

#include "engine/ui/layout.h"
#include "engine/ui/toggle.h"
#include "lobby/promotion/scroll_rect_snap_cs.h"
#include "ui/house/pieces.h"

using namespace house;

namespace {

constexpr float kDot = 22, kDotPitch = 30;

}  // namespace

PageBehaviour& PageBehaviour::AddTo(SceneObject& column) {
    SceneObject& dot = AddBox(column, "Page", {{kDot, kDot}});
    auto& page = dot.Add<PageBehaviour>();
    page._inactivePage = AddPicture(dot, "page_dot", Box::Fill()).Object();
    page._activePage = AddPicture(dot, "page_dot", Box::Fill(), color::Gold).Object();
    page.Deactivate();
    return page;
}

// The dot must already hang below the column's ToggleGroup. PageToggle gives the toggle set here,
// so this comes before ScrollPagination::AddPage.
void PageBehaviour::InitPage(int page) {
    _page = page;
    _toggle = Object().GetOrAdd<Toggle>();
    _toggle->SetEnabled(false);  // too small for a finger
    _toggle->SetGroup(Object().GetAbove<ToggleGroup>());
}

void PageBehaviour::Show(bool current) const {
    _activePage->SetActive(current);
    _inactivePage->SetActive(!current);
}

void ScrollPagination::InitScroll(ScrollRectSnapCs& scroll) {
    _toggles.clear();
    // Removing first keeps a second call from subscribing twice.
    scroll.PageChangedEvent.RemoveOwner(this);
    scroll.PageChangedEvent.Add(this, &ScrollPagination::OnPageChanged);
}

void ScrollPagination::AddPage(const PageBehaviour& page) { _toggles.push_back(page.PageToggle()); }

void ScrollPagination::RemovePage(const PageBehaviour& page) { std::erase(_toggles, page.PageToggle()); }

void ScrollPagination::OnPageChanged(int page) const {
    // The remainder keeps the index inside the list, and the check keeps it from dividing by zero.
    if (!_toggles.empty()) _toggles[page % _toggles.size()]->SetOn(true);
}

ScrollPaginationBehaviour& ScrollPaginationBehaviour::AddTo(SceneObject& tile) {
    Surface& plate = AddNightPanel(tile, {{38, 0}, {-18, 4}, anchor::Right});
    plate.pictureScale = 0.38f;
    SceneObject& column = plate.Object();
    column.SetName("Pages");
    column.Add<VerticalLayout>(kDotPitch - kDot, anchor::Centre);
    column.Add<ToggleGroup>();
    auto& pages = column.Add<ScrollPaginationBehaviour>();
    pages._scrollPagination = column.Add<ScrollPagination>();
    pages.Fit();
    return pages;
}

void ScrollPaginationBehaviour::AddPage() {
    PageBehaviour& page = PageBehaviour::AddTo(Object());
    // The count before the dot is added serves as its number, so the first gets 0.
    page.InitPage(PageCount());
    _scrollPagination->AddPage(page);
    _scrollPages.emplace_back(page);
    Fit();
}

void ScrollPaginationBehaviour::RemovePage() {
    if (_scrollPages.empty()) return;
    // The toggle is found through the page, so it leaves the list before the dot is destroyed.
    _scrollPagination->RemovePage(*_scrollPages.back());
    _scrollPages.back()->Object().Destroy();
    _scrollPages.pop_back();
    Fit();
}

void ScrollPaginationBehaviour::ClearPages() {
    while (!_scrollPages.empty()) RemovePage();
}

// Only adds. To end up with fewer dots, call ClearPages first.
void ScrollPaginationBehaviour::InitPages(int count) {
    while (PageCount() < count) AddPage();
}

void ScrollPaginationBehaviour::ActivatePage(int number) const {
    for (const Ref<PageBehaviour>& page : _scrollPages) page->Page() == number ? page->Activate() : page->Deactivate();
}

void ScrollPaginationBehaviour::Fit() const {
    // Three dots give 3 * 30 + 24 = 114.
    Object().SetSize(Vertical, PageCount() * kDotPitch + 24);
    Object().SetActive(PageCount() > 1);
}
